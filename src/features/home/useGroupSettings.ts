import { companyApi, type MessageGroup } from '@/server'
import { useGroupStore } from './groups'

async function orUndo(sending: Promise<unknown>, undo: () => void): Promise<void> {
  try {
    await sending
  } catch (error) {
    undo()
    throw error
  }
}

/** A change shows at once, and disappears if the request fails. */
export function useGroupSettings() {
  const groups = useGroupStore()

  function sort(sorted: readonly MessageGroup[]): Promise<void> {
    const before = groups.listsData
    groups.listsData = sorted
    const param = sorted.map(({ id }, place) => ({ id, sort: place }))
    return orUndo(companyApi.api_app_sort({ param }), () => (groups.listsData = before))
  }

  function toggle({ id, is_rotation, is_show: wasShown }: MessageGroup): Promise<void> {
    // Other switches may be tapped before the answer, so this changes and undoes only its own.
    const set = (is_show: MessageGroup['is_show']) =>
      void (groups.listsData = groups.listsData.map((group) =>
        group.id === id ? { ...group, is_show } : group,
      ))
    const is_show = wasShown ? 0 : 1
    set(is_show)
    const sending = companyApi.api_app_setting({ id, is_rotation: is_rotation ? 1 : 0, is_show })
    return orUndo(sending, () => set(wasShown))
  }

  return { sort, toggle }
}
