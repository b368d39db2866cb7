import { mineApi, type Caller } from '@/server'

/** A deleted record can still be fetched, so this looks into the user's recycle bin, where the newest come first. */
export async function areRecycled(caller: Caller, ids: readonly string[]): Promise<boolean> {
  const { list, page_size } = (await mineApi.api_recycle_list({ ...caller, param: '{}', page: 1 })).data
  const found = list.filter(({ data_id }) => ids.includes(data_id))
  // Some may have been deleted earlier, so all of them must be found, or a full page if there are more.
  return found.length >= Math.min(ids.length, Number(page_size))
}
