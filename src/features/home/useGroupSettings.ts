import { companyApi, type MessageGroup } from '@/server'
import { useGroupStore } from './groups'

/** A change shows at once, and disappears if the request fails. */
export function useGroupSettings() {
  const groups = useGroupStore()

  async function save(changed: readonly MessageGroup[], send: () => Promise<unknown>): Promise<void> {
    const before = groups.listsData
    groups.listsData = changed
    try {
      await send()
    } catch (error) {
      groups.listsData = before
      throw error
    }
  }

  const sort = (sorted: readonly MessageGroup[]) =>
    save(sorted, () =>
      companyApi.api_app_sort({ param: sorted.map(({ id }, place) => ({ id, sort: place })) }),
    )

  function toggle({ id, is_rotation, is_show: wasShown }: MessageGroup): Promise<void> {
    const is_show = wasShown ? 0 : 1
    return save(
      groups.listsData.map((group) => (group.id === id ? { ...group, is_show } : group)),
      () => companyApi.api_app_setting({ id, is_rotation: is_rotation ? 1 : 0, is_show }),
    )
  }

  return { sort, toggle }
}
