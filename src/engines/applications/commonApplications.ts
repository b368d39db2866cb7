import { companyApplicationApi, type ApplicationEntry, type CallerOptions } from '@/server'
import { useMineStore } from '@/store'

export function addCommon({ app_id }: ApplicationEntry) {
  return companyApplicationApi.api_companyApplication_addCommon({ ...useMineStore().caller, app_id })
}

export function removeCommon(
  { common_id = '' }: ApplicationEntry,
  options: CallerOptions = { loading: true, restoast: true },
) {
  return companyApplicationApi.api_companyApplication_delCommon({ common_id }, options)
}
