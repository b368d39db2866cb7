import { isOnNoPage } from '@/saving'
import { companyApplicationApi, mineApi, type Caller } from '@/server'

/** Takes entries out of the user's recycle bin, all together. */
export function restoreRecords(caller: Caller, ids: string[]) {
  const fetchPage = (page: number) => mineApi.api_recycle_list({ ...caller, page, param: '{}' })
  const hasArrived = () => isOnNoPage(fetchPage, ({ id }) => ids.includes(id))
  return companyApplicationApi.api_recycle_restore({ id: ids }, { hasArrived })
}
