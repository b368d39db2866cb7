import { companyApplicationApi, type ApplicationEntry, type Caller, type CallerOptions } from '@/server'

/** The company's applications, and those that the user has chosen as common: with `common`, these alone. */
export async function fetchCatalog(query: Caller & { common?: true }, options?: CallerOptions) {
  const { data } = await companyApplicationApi.api_companyApplication_companyApp(query, options)
  return { ...data, app_common: data.app_common.filter((entry) => entry !== null) }
}

export function removeCommon(
  { common_id = '' }: ApplicationEntry,
  options: CallerOptions = { loading: true, restoast: true },
) {
  return companyApplicationApi.api_companyApplication_delCommon({ common_id }, options)
}
