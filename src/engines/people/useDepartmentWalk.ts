import { mineApi, type OrgDepartment, type OrgLevel, type OrgLevelQuery } from '@/server'
import { onBackPress, onOutdated } from '@/shell'
import { useLateKeyword, useLoad } from '@/widgets'

export interface Crumb {
  text: string
  /** Empty for the top level. */
  id: string
}

interface Place {
  path: Crumb[]
  /** Unless it is empty, the people who match it are in sight instead of the level. */
  keyword: string
}

const fetchWithPeople = async (query: OrgLevelQuery): Promise<OrgLevel> =>
  (await mineApi.api_depart_level(query)).data

/**
 * Leads through the company's departments, level by level, and searches its people. Path, level and keyword change
 * together, when the answer has come, so that nobody is ever added to another department than the one in sight.
 */
export function useDepartmentWalk(topName: string, fetchLevel = fetchWithPeople) {
  let wanted: Place = { path: [{ text: topName, id: '' }], keyword: '' }
  const { typed, keyword } = useLateKeyword(() => show(inSight().path, keyword.value))

  const view = useLoad(async () => {
    const place = wanted
    const parent_id = (!place.keyword && place.path.at(-1)?.id) || undefined
    const level = await fetchLevel({ keyword: place.keyword, parent_id })
    return { ...place, departments: level.depart_list ?? [], people: level.user_list ?? [] }
  })

  const inSight = (): Place => view.data.value ?? wanted

  async function show(path: Crumb[], searched = ''): Promise<void> {
    const place = (wanted = { path, keyword: searched })
    await view.refresh()
    // If the answer was lost, `view` asks again later. Nobody must then be taken away from where they have gone on. But what
    // stands in the search line still counts, also if that is nothing.
    if (wanted === place) wanted = { path: inSight().path, keyword: searched }
  }

  const climbTo = (index: number) => show(inSight().path.slice(0, index + 1))
  const refresh = () => show(inSight().path, inSight().keyword)

  onOutdated(refresh)

  onBackPress((by) => {
    const { path } = inSight()
    if (by !== 'key' || (!typed.value && path.length === 1)) return false
    if (typed.value) typed.value = ''
    else void climbTo(path.length - 2)
    return true
  })

  return {
    view,
    /** What stands in the search line. */
    typed,
    open: ({ id, depart_name }: OrgDepartment) => show([...inSight().path, { text: depart_name, id }]),
    climbTo,
    refresh,
  }
}

export type DepartmentWalk = ReturnType<typeof useDepartmentWalk>
