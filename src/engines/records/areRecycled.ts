import { mineApi, type Caller } from '@/server'

/** What has been deleted can still be looked at: it lies in the user's recycle bin, the newest first. */
export async function areRecycled(caller: Caller, ids: readonly string[]): Promise<boolean> {
  const { list, page_size } = (await mineApi.api_recycle_list({ ...caller, param: '{}', page: 1 })).data
  const found = list?.filter(({ data_id }) => ids.includes(data_id)) ?? []
  // One of them may have been deleted before. Of a long deletion, the rest stands on the next pages.
  return found.length >= Math.min(ids.length, Number(page_size))
}
