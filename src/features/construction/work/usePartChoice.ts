import { ref, shallowRef, watch } from 'vue'
import { projectApi, type TemplateType } from '@/server'
import { useLoad } from '@/widgets'
import { buildTree, chosenIds, markType, toggleMark, type Marks, type PartNode } from '../parts/partTree'

/** The further parts that a work, or a report on it, goes to. What has been marked stays while the switch is off. */
export function usePartChoice(project_sn: string, detail_id?: string) {
  const isSync = ref(false)
  const marks = shallowRef<Marks>(new Set())
  const checkedTypes = ref<string[]>([])

  // A large project's tree is half a megabyte, and most reports go no further than their own part.
  const wanted = new Promise((resolve) => watch(isSync, resolve, { once: true }))
  const offer = useLoad(async () => {
    await wanted
    const [{ data: parts }, { data: filters }] = await Promise.all([
      projectApi.api_get_all_part_data({ project_sn, detail_id }),
      projectApi.api_progress_search_bar_data({ project_sn }),
    ])
    const { area_type, template } = Array.isArray(filters) ? {} : filters
    const templateType: TemplateType = template?.type ?? 'custom'
    return { tree: buildTree(parts), types: area_type?.flatMap((type) => type || []) ?? [], templateType }
  })

  const toggle = (node: PartNode) => void (marks.value = toggleMark(marks.value, node))

  function toggleAll(isMarked: boolean): void {
    marks.value = new Set(isMarked ? offer.data.value?.tree.nodes : [])
  }

  function toggleType(type: string): void {
    if (!offer.data.value) return
    const isMarked = !checkedTypes.value.includes(type)
    checkedTypes.value = isMarked
      ? [...checkedTypes.value, type]
      : checkedTypes.value.filter((checked) => checked !== type)
    marks.value = markType(offer.data.value.tree, marks.value, type, isMarked)
  }

  function reset(): void {
    isSync.value = false
    checkedTypes.value = []
    marks.value = new Set()
  }

  return {
    isSync,
    marks,
    checkedTypes,
    offer,
    toggle,
    toggleAll,
    toggleType,
    reset,
    /** The ids of the chosen parts; none while the switch is off. */
    getCheckedPartList: () =>
      isSync.value && offer.data.value ? chosenIds(offer.data.value.tree, marks.value) : [],
  }
}

export type PartChoice = ReturnType<typeof usePartChoice>
