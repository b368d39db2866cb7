// Keeps the files that a field could not send, also while the field is hidden: a photo may be nowhere else.
import { effectScope, type Ref } from 'vue'
import { useFailedFiles, type FailedUploads } from '@/engines/media'
import { askBeforeLoss } from '@/saving'
import type { FormField } from '@/server'
import { Cell } from './model/cell'

export function useHeldUploads(fields: Readonly<Ref<FormField[]>>) {
  const scope = effectScope()
  const held = new Map<string, { cell: Cell; failed: FailedUploads }>()
  const hasFiles = ({ failed }: { failed: FailedUploads }) => failed.files.value.length > 0

  function isInUse({ field, place, isHidden }: Cell): boolean {
    if (isHidden) return false
    return place
      ? isInUse(new Cell(place.list)) && place.list.listData.rowData.includes(place.row)
      : fields.value.includes(field)
  }

  askBeforeLoss(() => [...held.values()].some(hasFiles))

  return {
    of(cell: Cell, send: (files: readonly File[]) => unknown): FailedUploads {
      const failed = held.get(cell.key)?.failed ?? scope.run(() => useFailedFiles(send))
      if (!failed) throw new Error('The form has ended')
      held.set(cell.key, { cell, failed })
      return failed
    },

    /** The uploads that a save has to try again. Those of hidden fields wait, since the user could not give them up. */
    waiting: (): FailedUploads[] =>
      [...held.values()]
        .filter((entry) => hasFiles(entry) && isInUse(entry.cell))
        .map(({ failed }) => failed),

    /** For a form that gets other fields. */
    drop(): void {
      for (const { failed } of held.values()) failed.files.value = []
      held.clear()
    },
  }
}
