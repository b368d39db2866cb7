import { markRaw, ref, type Ref } from 'vue'
import { useSubmit } from '@/saving'
import { closeOnBack, refuse, withoutMask } from '@/shell'
import { isSure } from '@/store'
import { useTicks } from '@/widgets'

interface TickedList<Row> {
  rows: Ref<readonly Row[]>
  refresh: () => unknown
}

/** Ticking the rows of a `usePagedList` in order to delete them. `BatchBar` draws the buttons. */
export function useBatchSelect<Row extends { id: string }>(
  { rows, refresh }: TickedList<Row>,
  remove: (ids: string[]) => Promise<unknown>,
  { missingText = '请选择需要删除的数据!' } = {},
) {
  const isCheck = ref(false)
  const ticks = useTicks(() => rows.value)

  const { submit: deleList } = useSubmit(async () => {
    // In a list of attachments, a record stands once for each of its files.
    const ids = [...new Set(ticks.tickedRows.value.map(({ id }) => id))]
    if (ids.length === 0) return refuse(missingText)
    if (!(await isSure('确认删除吗？'))) return
    await remove(ids)
    // The deleted rows leave the list even if the refresh fails.
    rows.value = rows.value.filter(({ id }) => !ids.includes(id))
    // The user may be deleting the next ones before a long list has come anew.
    void withoutMask(refresh)
  })

  closeOnBack(isCheck)

  return markRaw({ isCheck, ticks, deleList })
}

export type BatchSelect = ReturnType<typeof useBatchSelect>
