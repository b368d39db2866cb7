import { shallowRef, watch } from 'vue'
import { projectApi, type PartNames, type PartRecord } from '@/server'
import { useLoad, usePagedList } from '@/widgets'
import { buildTree, findPart, neighbourOf } from '../parts/partTree'

/**
 * One part of a project with its works, and the way from there to the others. The page's `query` follows the user to these, so
 * that a reload brings back the part in sight.
 */
export function usePart(query: { project_sn: string; area_id: string }) {
  const { project_sn } = query

  const works = usePagedList((page) =>
    projectApi.api_progress_area({ area_id: query.area_id, project_sn, page, page_size: 10, main: 1 }),
  )
  /** The part in sight. Another one may be loading already. Only the first page of its works is sure to bring it. */
  const part = shallowRef<PartRecord>()
  watch(works.answer, (answer) => (part.value = answer?.main ?? part.value), { flush: 'sync' })

  let isTreeWanted = false
  /** In a large project it is half a megabyte, so it waits until somebody wants to leave for another part. */
  const tree = useLoad(
    async () =>
      isTreeWanted ? buildTree((await projectApi.api_get_all_part_data({ project_sn })).data) : undefined,
    (found) => !found,
  )

  async function loadTree(): Promise<void> {
    isTreeWanted = true
    if (!tree.data.value) await tree.startOver()
  }

  /** When that fails, the page stays with the part in sight. */
  async function show(id: string): Promise<void> {
    query.area_id = id
    await works.refreshTop()
    if (part.value) query.area_id = part.value.id
  }

  async function move(step: 1 | -1): Promise<void> {
    await loadTree()
    if (!part.value || !tree.data.value) return
    const node = findPart(tree.data.value, part.value.id)
    const next = node && neighbourOf(tree.data.value, node, step)
    if (next?.id !== undefined) await show(next.id)
  }

  function rename(names: PartNames): void {
    if (part.value) part.value = { ...part.value, ...names }
  }

  // The tree takes over a new name of the part, also after a rename on the page above.
  watch([part, tree.data], ([shown, loaded]) => {
    const node = shown && loaded && findPart(loaded, shown.id)
    if (node) node.label = shown.area_four || shown.area_third || shown.area_second || shown.area_name
  })

  return { works, part, tree, loadTree, show, move, rename }
}
