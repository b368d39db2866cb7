import { computed, shallowRef } from 'vue'
import { companyApi, type MessageGroup } from '@/server'
import { useGroupStore } from './groups'

type Change = (groups: readonly MessageGroup[]) => readonly MessageGroup[]

/**
 * A change shows at once. It goes to the store when the server has taken it, and disappears if the request fails.
 * Changes are sent one after the other, so that the last one is what the server keeps.
 */
export function useGroupSettings() {
  const groups = useGroupStore()

  const unsaved = shallowRef<readonly Change[]>([])
  let lastSave: Promise<unknown> = Promise.resolve()

  const rows = computed(() => unsaved.value.reduce((list, change) => change(list), groups.listsData))

  async function save(change: Change, send: () => Promise<unknown>): Promise<void> {
    unsaved.value = [...unsaved.value, change]
    lastSave = lastSave.then(send, send)
    try {
      await lastSave
      groups.listsData = change(groups.listsData)
    } finally {
      unsaved.value = unsaved.value.filter((other) => other !== change)
    }
  }

  function sort(sorted: readonly MessageGroup[]): Promise<void> {
    const ids = sorted.map(({ id }) => id)
    return save(
      (list) => [...list].sort((a, b) => ids.indexOf(a.id) - ids.indexOf(b.id)),
      () => companyApi.api_app_sort({ param: ids.map((id, place) => ({ id, sort: place })) }),
    )
  }

  function toggle({ id, is_rotation, is_show: wasShown }: MessageGroup): Promise<void> {
    const is_show = wasShown ? 0 : 1
    return save(
      (list) => list.map((group) => (group.id === id ? { ...group, is_show } : group)),
      () => companyApi.api_app_setting({ id, is_rotation: is_rotation ? 1 : 0, is_show }),
    )
  }

  return { rows, sort, toggle }
}
