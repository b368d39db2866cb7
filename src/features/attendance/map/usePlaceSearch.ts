// The places that the map offers: around its middle, or by a keyword. Only the newest question fills the list.
import { computed, ref, shallowRef } from 'vue'
import { findPlacesNamed, findPlacesNear, type FoundPlace, type Position } from '@/device'
import type { CheckInPlace } from '@/server'

const RADIUS = 100

/** Puts the kept place first. If the search has found it too, it is listed once, with the name that the map gives it. */
export function keepFirst(kept: FoundPlace, found: readonly FoundPlace[]): FoundPlace[] {
  const isSame = ({ address }: FoundPlace) => address !== '' && address === kept.address
  const name = found.filter(isSame).at(-1)?.name ?? kept.name
  return [{ ...kept, name }, ...found.filter((place) => !isSame(place))]
}

export function usePlaceSearch({ title, latitude, longitude, address = '', offset }: Partial<CheckInPlace>) {
  const entries = shallowRef<FoundPlace[]>([])
  const chosen = ref(0)
  const chosenPlace = computed(() => entries.value[chosen.value])
  const radius = ref(RADIUS)
  /** The middle of the map. */
  const centre = shallowRef<Position>()
  const isSearching = ref(false)
  let lastAsked = 0
  let isByKeyword = false

  async function fill(search: Promise<FoundPlace[] | undefined>, kept?: FoundPlace): Promise<void> {
    const asked = ++lastAsked
    isSearching.value = true
    const found = await search
    if (asked !== lastAsked) return
    isSearching.value = false
    if (!found) return
    entries.value = kept ? keepFirst(kept, found) : found
    chosen.value = 0
  }

  /** The place that the user has chosen stays at the top until they move the map away from it. */
  function searchNear(): void {
    isByKeyword = false
    const [middle, place] = [centre.value, chosenPlace.value]
    if (!middle) return
    const isInMiddle = place?.latitude === middle.latitude && place.longitude === middle.longitude
    void fill(findPlacesNear(middle, radius.value), isInMiddle ? place : undefined)
  }

  function moveTo(place: Position): void {
    centre.value = place
    searchNear()
  }

  /** By the time the phone has found its position, the user may have searched by a keyword. */
  function startAt(position: Position): void {
    if (lastAsked === 0) moveTo(position)
    else centre.value ??= position
  }

  function searchFor(keyword: string): void {
    if (!keyword) return searchNear()
    isByKeyword = true
    void fill(findPlacesNamed(keyword))
  }

  /** A wider radius offers more places around the middle. What a keyword has found stays. */
  function setRadius(metres: number): void {
    radius.value = metres
    if (!isByKeyword) searchNear()
  }

  function choose(index: number): void {
    chosen.value = index
    if (chosenPlace.value) moveTo(chosenPlace.value)
  }

  if (title && latitude !== undefined && longitude !== undefined) {
    entries.value = [{ name: title, address, area: '', latitude, longitude }]
    radius.value = offset || RADIUS
    choose(0)
  }

  return {
    entries,
    chosen,
    chosenPlace,
    radius,
    centre,
    isSearching,
    moveTo,
    startAt,
    setRadius,
    searchFor,
    choose,
  }
}
