import { shallowRef } from 'vue'
import { mineApi, type OrgDepartment, type OrgLevel, type OrgLevelQuery } from '@/server'
import { onBackPress, onOutdated } from '@/shell'
import { useLateKeyword, useLoad } from '@/widgets'

export interface Crumb {
  text: string
  /** Empty for the top level. */
  id: string
}

const fetchWithPeople = async (query: OrgLevelQuery): Promise<OrgLevel> =>
  (await mineApi.api_depart_level(query)).data

/** Leads through the company's departments, level by level, and searches its people. */
export function useDepartmentWalk(topName: string, fetchLevel = fetchWithPeople) {
  /** To the level in sight, or to the one that a search covers. */
  const path = shallowRef<Crumb[]>([{ text: topName, id: '' }])
  const { typed, keyword } = useLateKeyword(() => view.startOver())

  async function fetchAt(crumbs: Crumb[], searched = '') {
    const parent_id = (!searched && crumbs.at(-1)?.id) || undefined
    const { depart_list, user_list } = await fetchLevel({ keyword: searched, parent_id })
    return { departments: depart_list ?? [], people: user_list ?? [] }
  }

  const view = useLoad(() => fetchAt(path.value, keyword.value))

  /**
   * The path changes together with the level, when the answer has come. So nobody is ever added to another department than
   * the one in sight, and a level that is out of reach leaves all as it was.
   */
  async function show(crumbs: Crumb[]): Promise<void> {
    const level = await fetchAt(crumbs)
    // The user has searched meanwhile.
    if (keyword.value) return
    path.value = crumbs
    view.data.value = level
  }

  const climbTo = (index: number) => show(path.value.slice(0, index + 1))

  onOutdated(view.refresh)

  onBackPress((by) => {
    if (by !== 'key' || (!typed.value && path.value.length === 1)) return false
    if (typed.value) typed.value = ''
    else void climbTo(path.value.length - 2)
    return true
  })

  return {
    path,
    view,
    /** What stands in the search line. */
    typed,
    /** What has been searched. Unless it is empty, the people who match it are in sight instead of the level. */
    keyword,
    open: ({ id, depart_name }: OrgDepartment) => show([...path.value, { text: depart_name, id }]),
    climbTo,
    refresh: view.refresh,
  }
}

export type DepartmentWalk = ReturnType<typeof useDepartmentWalk>
