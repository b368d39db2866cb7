import { computed, markRaw, ref } from 'vue'
import { closeOnBack, showToast } from '@/shell'
import { popup } from '@/store'
import { useSubmit } from '@/widgets'
import type { Records } from './useRecordList'

/** Ticking a list's records in order to delete them. `BatchBar` draws its buttons. */
export function useBatchSelect({ pages, getList }: Records, remove: (ids: string[]) => Promise<unknown>) {
  const isCheck = ref(false)

  const rows = computed(() => pages.value?.rows.value ?? [])
  const ticked = computed(() => rows.value.filter(({ check }) => check))
  const isAllTicked = computed(() => rows.value.length > 0 && ticked.value.length === rows.value.length)

  function allCheck(check: boolean): void {
    if (pages.value) pages.value.rows.value = rows.value.map((row) => ({ ...row, check }))
  }

  const { submit: deleList } = useSubmit(async () => {
    // In a list of attachments, a record stands once for each of its files.
    const ids = [...new Set(ticked.value.map(({ id }) => id))]
    if (ids.length === 0) showToast('请选择需要删除的数据!', { duration: 2000 })
    else if ((await popup.ask({ title: '提示', content: '确认删除吗？' })) === 'confirm') {
      await remove(ids)
      // Should the reload fail, they are gone all the same.
      if (pages.value) pages.value.rows.value = rows.value.filter(({ id }) => !ids.includes(id))
      await getList()
    }
  })

  closeOnBack(isCheck)

  return markRaw({ isCheck, count: computed(() => ticked.value.length), isAllTicked, allCheck, deleList })
}

export type BatchSelect = ReturnType<typeof useBatchSelect>
