import { companyApplicationApi } from '@/server'
import type { ThinkQuery } from '../pageTypes'

export async function fetchSuggestions(
  { option, parameters, customParam }: ThinkQuery,
  { company_id, page, keyword }: { company_id: string; page: number; keyword: string },
) {
  const { data } = await companyApplicationApi.api_relation_common({
    company_id,
    relation_id: option.target,
    parameters: parameters || undefined,
    ...customParam,
    page,
    page_size: 10,
    keyword,
  })
  return { data: { ...data.data, config: data.config } }
}
