import { mineApi, type Caller } from '@/server'

/** A deleted record can still be fetched, so this looks into the user's recycle bin, where the newest should come first. */
export async function areRecycled(
  { ca_id, ...caller }: Caller & { ca_id: string },
  ids: readonly string[],
): Promise<boolean> {
  const { list, page_size } = (await mineApi.api_recycle_list({ ...caller, param: '{}', page: 1 })).data
  // Records of two applications may have the same id.
  const found = list.filter((entry) => entry.ca_id === ca_id && ids.includes(entry.data_id))
  // Some may have been deleted earlier, so all of them must be found, or a full page if there are more.
  return found.length >= Math.min(ids.length, Number(page_size))
}
