// The phone's position and its address, which the page looks for every half a minute. In a place of the group, a position counts
// for five minutes: inside a building, the phone may find nothing for a while. Whoever was outside may have arrived since, so
// their tap looks for the position again.
import { computed, getCurrentScope, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { findAddress, findPosition, type Position } from '@/device'
import { afterPaint, MINUTE, SECOND } from '@/lib'
import { onShow, refuse } from '@/shell'
import { pointInsideCircle } from '../rules/places'
import { offerPositionSettings } from './offerPositionSettings'
import { isOutside, type Today } from './useToday'

const PERIOD = 30 * SECOND
const LONGEST_AGE = 5 * MINUTE
/** In metres. */
const SAME_PLACE = 100

/** Its address follows when the map service has answered. */
export interface Place extends Position {
  address: string
}

interface Options {
  now: Readonly<Ref<number>>
  /** Tells the places of the group. */
  today: Readonly<Ref<Today | undefined>>
  /** The user does not want to turn positions on. */
  onDeclined: () => unknown
}

export function usePosition({ now, today, onDeclined }: Options) {
  const position = shallowRef<Place>()
  const formatted_address = computed(() => position.value?.address ?? '')
  const hasSearchFailed = ref(false)
  let foundAt = 0
  let dueAt = Infinity
  /** A search that is running, for a tap to wait for. */
  let search: Promise<boolean> | undefined
  const scope = getCurrentScope()

  /** Whether a tap counts for the last position. In a group without places, nobody can arrive. */
  function isKnown(): boolean {
    const hasPlaces = today.value?.group?.location.length !== 0
    const mayHaveArrived = hasPlaces && isOutside(today.value, position.value)
    return Date.now() - foundAt <= LONGEST_AGE && !mayHaveArrived
  }

  /** Gives whether the phone has found its position. */
  async function look(): Promise<boolean> {
    // A phone that is locked meanwhile may tell only hours later where it was.
    const begunAt = Date.now()
    try {
      const found = reactive<Place>({ ...(await findPosition()), address: '' })
      // The search that began when the phone woke up has ended first.
      if (begunAt < foundAt) return true
      const last = position.value
      if (last && pointInsideCircle(found, { ...last, offset: SAME_PLACE })) found.address = last.address
      position.value = found
      foundAt = begunAt
      dueAt = Date.now() + PERIOD
      // The button works without the address, and so comes first.
      void afterPaint()
        .then(() => findAddress(found))
        .then((address) => {
          if (address) found.address = address
        })
      return true
    } catch {
      hasSearchFailed.value = true
      return false
    }
  }

  /** After a failure, the page looks no more until the next tap, or until the app is shown again. */
  function locate(): Promise<boolean> {
    dueAt = Infinity
    search = look().finally(() => (search = undefined))
    return search
  }

  /** For a tap, and for the first search: tells the user if the phone does not find its position, and gives nothing then. */
  async function findPlace(): Promise<Place | undefined> {
    const isFound = isKnown() || (await (search ?? locate()))
    // While the app was hidden, the phone may have dropped this search. Then a later one may have found the position.
    if (isFound || isKnown()) return position.value
    if (!scope?.active) return undefined
    void offerPositionSettings(onDeclined)
    return refuse('定位失败，请重试!')
  }

  // Some phones let the page run on in a pocket, where half a day of searches would empty the battery.
  watch(now, (time) => time >= dueAt && !document.hidden && locate())
  onShow((reason) => reason === 'app' && locate())

  return { position, formatted_address, hasSearchFailed, findPlace }
}
