import { companyApplicationApi, type ApplicationEntry, type CallerOptions } from '@/server'

export function removeCommon(
  { common_id = '' }: ApplicationEntry,
  options: CallerOptions = { loading: true, restoast: true },
) {
  return companyApplicationApi.api_companyApplication_delCommon({ common_id }, options)
}
