import { companyApplicationApi, type ApplicationEntry } from '@/server'

export function removeCommon({ common_id = '' }: ApplicationEntry): Promise<unknown> {
  return companyApplicationApi.api_companyApplication_delCommon(
    { common_id },
    { loading: true, restoast: true },
  )
}
