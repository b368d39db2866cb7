import { ref, shallowRef, watch } from 'vue'
import { useUnsaved } from '@/saving'
import { isRefusal, isUnshownFailure, projectApi, reportUnhandled, type TemplateType } from '@/server'
import { popup } from '@/store'
import { useLoad } from '@/widgets'
import {
  buildTree,
  chosenIds,
  findPart,
  marksOf,
  markType,
  pathOf,
  toggleMark,
  type Marks,
  type PartNode,
} from '../parts/partTree'

const MOST_NAMES = 5

/** The name of a part that was marked before a reload may be unknown, and is then empty. */
function deletedText(names: string[]): string {
  const listed = names.filter(Boolean).slice(0, MOST_NAMES).join('、')
  return `所选部位中有${names.length}个已被删除，将保存到其余部位。\n${listed}${names.length > MOST_NAMES ? '等' : ''}`.trim()
}

/** The further parts that a work, or a report on it, goes to. While the switch is off, the marks stay, but do not count. */
export function usePartChoice(project_sn: string, detail_id?: string) {
  const isSync = ref(false)
  const marks = shallowRef<Marks>(new Set())
  const checkedTypes = ref<string[]>([])
  /** The parts that were marked before a reload. They stand for `marks` until the tree has been loaded again. */
  let keptIds: string[] = []

  async function fetchOffer() {
    const [{ data: parts }, { data: filters }] = await Promise.all([
      projectApi.api_get_all_part_data({ project_sn, detail_id }),
      projectApi.api_progress_search_bar_data({ project_sn }),
    ])
    const { area_type, template } = Array.isArray(filters) ? {} : filters
    const templateType: TemplateType = template?.type ?? 'custom'
    return { tree: buildTree(parts), types: area_type?.flatMap((type) => type || []) ?? [], templateType }
  }

  // A large project's tree is half a megabyte, and most reports go no further than their own part.
  const wanted = new Promise((resolve) => watch(isSync, resolve, { once: true }))
  const offer = useLoad(() => wanted.then(fetchOffer))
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

  /** Unmarks parts that have been deleted, and gives their names. Gives none if the `own` part is gone. */
  async function dropDeleted(own: string): Promise<string[]> {
    const chosen = getCheckedPartList()
    const before = offer.data.value?.tree
    if (chosen.length === 0) return []
    // If its answer was lost, `offer.refresh` would ask again later, and unmark the parts without a word.
    const found = await fetchOffer().catch(reportUnhandled)
    if (!found || !findPart(found.tree, own)) return []
    offer.data.value = found
    const present = new Set(getCheckedPartList())
    return chosen.filter((id) => !present.has(id)).map((id) => (before && pathOf(before, id)) ?? '')
  }

  /**
   * Sends a write to the `own` part or, while the switch is on, to the chosen parts. If some of these have been deleted, the
   * server refuses the whole write. The user is then told which parts are gone, and the write is sent to the others.
   */
  async function sendToParts<Answer>(own: string, send: (ids: string[]) => Promise<Answer>): Promise<Answer> {
    for (;;) {
      try {
        return await send(isSync.value ? getCheckedPartList() : [own])
      } catch (error) {
        if (!isUnshownFailure(error)) throw error
        const deleted = isRefusal(error) ? await dropDeleted(own) : []
        if (deleted.length === 0) {
          void popup.openFailure({ content: error.message, showCancel: false })
          throw error.asHandled()
        }
        await popup.openFailure({ content: deletedText(deleted), showCancel: false })
      }
    }
  }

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
    sendToParts,
  }
}

export type PartChoice = ReturnType<typeof usePartChoice>
