// The phone's position and its address, which the page looks for every half a minute. In a place of the group, a position counts
// for five minutes: inside a building, the phone may find nothing for a while. Whoever is on the way may have arrived since, so
// their tap looks for the position again.
import { computed, getCurrentScope, reactive, shallowRef, watch, type Ref } from 'vue'
import { findAddress, findPosition, type Position } from '@/device'
import { afterPaint, MINUTE, SECOND } from '@/lib'
import { refuse } from '@/shell'
import { pointInsideCircle } from '../rules/places'
import { offerPositionSettings } from './offerPositionSettings'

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
  /** Calls `locate`, and loads the day. Called half a minute after a position was found. */
  refresh: () => unknown
  /** Whether the last position is outside of all places to which the user may be going. */
  isOnTheWay: () => boolean
  /** The user does not want to turn positions on. */
  onDeclined: () => unknown
}

export function usePosition({ now, refresh, isOnTheWay, onDeclined }: Options) {
  const position = shallowRef<Place>()
  const formatted_address = computed(() => position.value?.address ?? '')
  let foundAt = 0
  let dueAt = Infinity
  /** The newest search, while it runs. */
  let search: Promise<boolean> | undefined
  const scope = getCurrentScope()

  const isKnown = () => Date.now() - foundAt <= LONGEST_AGE && !isOnTheWay()

  /** Gives whether the phone has found its position. */
  async function look(): Promise<boolean> {
    try {
      const found = reactive<Place>({ ...(await findPosition()), address: '' })
      const last = position.value
      if (last && pointInsideCircle(found, { ...last, offset: SAME_PLACE })) found.address = last.address
      position.value = found
      foundAt = Date.now()
      dueAt = foundAt + PERIOD
      // The button works without the address, and so comes first.
      void afterPaint()
        .then(() => findAddress(found))
        .then((address) => {
          if (address) found.address = address
        })
      return true
    } catch {
      return false
    }
  }

  /** After a failure, the page looks no more until the next tap. */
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

  watch(now, (time) => time >= dueAt && refresh())

  return { position, formatted_address, locate, findPlace }
}
