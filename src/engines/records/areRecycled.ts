import { mineApi, type Caller } from '@/server'

/** What has been deleted can still be looked at: it lies in the user's recycle bin, the newest first. */
export async function areRecycled(caller: Caller, ids: readonly string[]): Promise<boolean> {
  const { list } = (await mineApi.api_recycle_list({ ...caller, param: '{}', page: 1 })).data
  return list?.some(({ data_id }) => ids.includes(data_id)) ?? false
}
