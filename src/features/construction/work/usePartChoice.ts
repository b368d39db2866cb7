import { ref, shallowRef, watch } from 'vue'
import { projectApi, type TemplateType } from '@/server'
import { useLoad, useUnsaved } from '@/widgets'
import {
  buildTree,
  chosenIds,
  marksOf,
  markType,
  toggleMark,
  type Marks,
  type PartNode,
} from '../parts/partTree'

/** The further parts that a work, or a report on it, goes to. What has been marked stays while the switch is off. */
export function usePartChoice(project_sn: string, detail_id?: string) {
  const isSync = ref(false)
  const marks = shallowRef<Marks>(new Set())
  const checkedTypes = ref<string[]>([])
  /** Marked before a reload. They stand for the marks until the tree is there again. */
  let keptIds: string[] = []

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
    const tree = buildTree(parts)
    if (keptIds.length > 0) marks.value = marksOf(tree, keptIds)
    keptIds = []
    return { tree, types: area_type?.flatMap((type) => type || []) ?? [], templateType }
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

  /** The ids of the chosen parts; none while the switch is off. */
  function getCheckedPartList(): string[] {
    if (!isSync.value) return []
    return offer.data.value ? chosenIds(offer.data.value.tree, marks.value) : keptIds
  }

  function reset(): void {
    isSync.value = false
    checkedTypes.value = []
    marks.value = new Set()
    keptIds = []
  }

  useUnsaved(() => ({ ids: getCheckedPartList(), types: isSync.value ? checkedTypes.value : [] }), {
    name: 'parts',
    restore({ ids, types }) {
      keptIds = ids
      checkedTypes.value = types
      isSync.value = true
    },
  })

  return {
    isSync,
    marks,
    checkedTypes,
    offer,
    toggle,
    toggleAll,
    toggleType,
    reset,
    getCheckedPartList,
  }
}

export type PartChoice = ReturnType<typeof usePartChoice>
