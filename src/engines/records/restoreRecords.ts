import { companyApplicationApi, mineApi, type Caller } from '@/server'
import { inBackground } from '@/shell'

async function isInBin(caller: Caller, id: string): Promise<boolean> {
  for (let page = 1; ; page++) {
    const ask = () => mineApi.api_recycle_list({ ...caller, page, param: '{}' })
    const { list, page_size } = (await inBackground(ask)).data
    if (list?.some((entry) => entry.id === id)) return true
    if ((list?.length ?? 0) < Number(page_size)) return false
  }
}

/** Takes entries out of the user's recycle bin, all together. */
export const restoreRecords = (caller: Caller, ids: string[]) =>
  companyApplicationApi.api_recycle_restore(
    { id: ids },
    { hasArrived: async () => !(await isInBin(caller, ids[0] ?? '')) },
  )
