import { companyApplicationApi, type DictItem } from '@/server'
import { openPaths, storage } from '@/shell'

/** A supplier, who works on another company's supply page, chooses from that company's dictionary. */
export async function getCode(dict_type: string): Promise<DictItem[]> {
  const company_id = openPaths().includes('pages/custom/h5CorrectiveSupply') && storage.get('h5_company_id')
  const query = { dict_type, dict_label: '' }
  const { data } = await (company_id
    ? companyApplicationApi.api_dict_h5_list({ ...query, company_id })
    : companyApplicationApi.api_dict_list(query))
  return data
}
