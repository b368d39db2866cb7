// The places that the map offers: around its middle, or by a keyword. Only the newest question fills the list.
import { computed, ref, shallowRef } from 'vue'
import { findPlacesNamed, findPlacesNear, type FoundPlace, type Position } from '@/device'
import type { CheckInPlace } from '@/server'
import { keepFirst } from './placeList'

const RADIUS = 100
/** In degrees, about a metre. A map whose size changes, as by the phone's keyboard, reports a move by less. */
const LEAST_MOVE = 1e-5

export function usePlaceSearch({ title, latitude, longitude, address = '', offset }: Partial<CheckInPlace>) {
  const given = title && latitude !== undefined && longitude !== undefined
  const entries = shallowRef<FoundPlace[]>(
    given ? [{ name: title, address, area: '', latitude, longitude }] : [],
  )
  const chosen = ref(0)
  const radius = ref((given && offset) || RADIUS)
  /** Where the map is sent. */
  const target = shallowRef<Position | undefined>(entries.value[0])
  /** Where the middle of the map is. */
  const centre = shallowRef(target.value)
  const isSearching = ref(false)
  /** The next search nearby keeps the chosen place at the top of the list. */
  let isKept = Boolean(given)
  let keyword = ''
  let hasStood = false
  let lastAsked = 0

  async function fill(search: Promise<FoundPlace[] | undefined>, isNearby: boolean): Promise<void> {
    const asked = ++lastAsked
    isSearching.value = true
    const found = await search
    if (asked !== lastAsked) return
    isSearching.value = false
    if (!found) return
    const kept = isNearby && isKept ? entries.value[chosen.value] : undefined
    entries.value = kept ? keepFirst(kept, found) : found
    chosen.value = 0
    if (isNearby) isKept = false
  }

  function searchNear(): void {
    if (centre.value) void fill(findPlacesNear(centre.value, radius.value), true)
  }

  /** The first move comes late. If the user has searched by a keyword meanwhile, those results stay in the list. */
  function moved(to: Position): void {
    const { latitude, longitude } = centre.value ?? to
    const isElsewhere = Math.hypot(to.latitude - latitude, to.longitude - longitude) > LEAST_MOVE
    centre.value = to
    if (!keyword || (hasStood && isElsewhere)) searchNear()
    hasStood = true
  }

  function setRadius(metres: number): void {
    radius.value = metres
    searchNear()
  }

  function searchFor(text: string): void {
    keyword = text
    if (keyword) void fill(findPlacesNamed(keyword), false)
    else searchNear()
  }

  function choose(index: number): void {
    // The answer to a running search would replace the place that the user has just chosen.
    lastAsked++
    isSearching.value = false
    chosen.value = index
    isKept = true
    const place = entries.value[index]
    // A copy counts as a change, so the map goes there even if it was sent to the same place before.
    target.value = place && { ...place }
  }

  return {
    entries,
    chosen,
    chosenPlace: computed(() => entries.value[chosen.value]),
    radius,
    target,
    centre,
    isSearching,
    moved,
    setRadius,
    searchFor,
    choose,
  }
}
