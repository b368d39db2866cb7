import { computed, reactive, shallowRef } from 'vue'
import { projectApi, type ConstructionPart, type PartSearch } from '@/server'
import { inBackground, isInBackground } from '@/shell'
import { useLoad } from '@/widgets'
import { fetchFilters, type PartFilters } from '../parts/requests'

/** A project's parts that match the chosen filters. */
export function useParts(project_sn: string) {
  const filters = shallowRef<PartFilters>()
  const search = reactive<PartSearch>({ area_name: '', area_second: '', area_third: [], area_type: [] })
  let areFiltersStale = true

  const buildings = computed(() => filters.value?.buildings ?? [])
  const units = computed(
    () => buildings.value.find(({ area_name }) => area_name === search.area_name)?.area_second ?? [],
  )
  const floors = computed(
    () => units.value.find(({ area_second }) => area_second === search.area_second)?.area_third ?? [],
  )
  const types = computed(() => filters.value?.types ?? [])
  const templateType = computed(() => filters.value?.templateType)

  const list = useLoad<ConstructionPart[]>(
    async () => {
      // Holds for both requests, and not only for the first.
      const isQuiet = isInBackground()
      if (areFiltersStale) takeFilters(await fetchFilters(project_sn))
      if (!filters.value?.hasParts) return []
      // The list itself says that it loads, and a mask would hold up the tap on the next floor.
      const ask = () => projectApi.api_get_data_by_condition({ project_sn, search }, { loading: false })
      // Nothing is awaited between the two, so that the parts are under way while the filters are drawn.
      return (await (isQuiet ? inBackground(ask) : ask())).data
    },
    (parts) => parts.length === 0,
  )

  function takeFilters(loaded: PartFilters): void {
    filters.value = loaded
    areFiltersStale = false
    dropOldChoices()
  }

  /** Drops only the choices that the filters no longer offer. */
  function dropOldChoices(): void {
    if (!buildings.value.some(({ area_name }) => area_name === search.area_name))
      enterBuilding(templateType.value === 'custom' ? '' : (buildings.value[0]?.area_name ?? ''))
    else if (search.area_second && !units.value.some(({ area_second }) => area_second === search.area_second))
      enterBuilding(search.area_name)
    search.area_third = search.area_third.filter((floor) => floors.value.includes(floor))
    search.area_type = search.area_type.filter((type) => types.value.includes(type))
  }

  function enterBuilding(name: string): void {
    search.area_name = name
    search.area_second = units.value[0]?.area_second ?? ''
    search.area_third = []
  }

  /** Clears the list at once, so that nobody takes the old parts for those of the building just chosen. */
  function choose(change: () => void): void {
    change()
    void list.startOver()
  }

  return {
    filters,
    search,
    buildings,
    units,
    floors,
    types,
    templateType,
    list,
    chooseBuilding: (name: string) => choose(() => enterBuilding(name)),
    chooseUnit: (name: string) => choose(() => Object.assign(search, { area_second: name, area_third: [] })),
    chooseFloors: (names: string[]) => choose(() => (search.area_third = names)),
    chooseTypes: (names: string[]) => choose(() => (search.area_type = names)),
    refreshWithFilters: () => {
      areFiltersStale = true
      return list.refresh()
    },
  }
}

export type Parts = ReturnType<typeof useParts>
