import { ref, shallowRef, watch } from 'vue'
import { useUnsaved } from '@/saving'
import { projectApi } from '@/server'
import { onOutdated } from '@/shell'
import { useLoad } from '@/widgets'
import {
  buildTree,
  chosenIds,
  marksOf,
  markType,
  toggleMark,
  type Marks,
  type PartNode,
} from '../parts/partTree'
import { fetchFilters } from '../parts/requests'

/** The further parts that a work, or a report on it, goes to. While the switch is off, the marks stay, but do not count. */
export function usePartChoice(project_sn: string, detail_id?: string) {
  const isSync = ref(false)
  const marks = shallowRef<Marks>(new Set())
  const checkedTypes = ref<string[]>([])
  /** The parts that were marked before a reload. They stand for `marks` until the tree has been loaded again. */
  let keptIds: string[] = []

  async function fetchOffer() {
    const [{ data: parts }, filters] = await Promise.all([
      projectApi.api_get_all_part_data({ project_sn, detail_id }),
      fetchFilters(project_sn),
    ])
    return { ...filters, tree: buildTree(parts) }
  }

  // A large project's tree is half a megabyte, and most reports go no further than their own part.
  const wanted = new Promise((resolve) => watch(isSync, resolve, { once: true }))
  const offer = useLoad(() => wanted.then(fetchOffer))
  // If one of the chosen parts has been deleted, the server refuses the whole write.
  onOutdated(() => offer.data.value && offer.refresh())
  // The marks are nodes of the tree, so both change together.
  watch(
    offer.data,
    (present, before) => {
      if (!present) return
      marks.value = marksOf(present.tree, before ? chosenIds(before.tree, marks.value) : keptIds)
      keptIds = []
    },
    { flush: 'sync' },
  )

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

  /** Where a write goes: to the `own` part or, while the switch is on, to the chosen ones. */
  const partsOr = (own: string) => (isSync.value ? getCheckedPartList() : [own])

  function reset(): void {
    isSync.value = false
    checkedTypes.value = []
    marks.value = new Set()
    keptIds = []
  }

  const draft = {
    // There may be thousands, so they are gathered only when they are looked at.
    get ids() {
      return getCheckedPartList()
    },
    get types() {
      return isSync.value ? checkedTypes.value : []
    },
  }
  useUnsaved(() => draft, {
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
    partsOr,
  }
}

export type PartChoice = ReturnType<typeof usePartChoice>
