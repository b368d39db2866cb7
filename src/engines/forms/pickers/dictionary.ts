import { companyApplicationApi, outsiderRequests, type DictItem } from '@/server'
import { openPaths, storage } from '@/shell'

/** A supplier, who works on another company's supply page, chooses from that company's dictionary. */
export const supplyCompany = () =>
  openPaths().includes('pages/custom/h5CorrectiveSupply') ? storage.get('h5_company_id') : undefined

export async function getCode(dict_type: string): Promise<DictItem[]> {
  const query = { dict_type, dict_label: '' }
  const company_id = supplyCompany()
  const { data } = await (company_id
    ? outsiderRequests.api_dict_h5_list({ ...query, company_id })
    : companyApplicationApi.api_dict_list(query))
  return data
}
