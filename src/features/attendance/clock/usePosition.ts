// The phone's position and its address. A tap counts only with a position that was found within a minute of it. At any other
// time, the phone may have been elsewhere: at home, with the app in the background. Only where the phone finds nothing, as in a
// building, the last position counts for five minutes.
import { computed, onScopeDispose, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { device, findAddress, type Position } from '@/device'
import { afterPaint, delay, MINUTE, SECOND } from '@/lib'
import { holdBack, holdMask, refuse } from '@/shell'
import { pointInsideCircle } from '../rules/places'
import { usePositionAccess } from './usePositionAccess'

const PERIOD = 30 * SECOND
const LONGEST_AGE = 5 * MINUTE
/** After that, somebody on the way may have arrived. */
const SHORT_WAY = 10 * SECOND
/** Outdoors, a phone finds its position again within seconds. If the last one will do, a tap waits no longer. */
const SHORT_SEARCH = 5 * SECOND
/** In metres. */
const SAME_PLACE = 100
/** Indoors, a phone that has nothing but satellites needs so long. Some phones never answer. */
export const LONGEST_SEARCH = 30 * SECOND
export const NOT_FOUND = '定位失败，请重试!'

/** Some phones end a search when the app is hidden. Once the app shows, the page begins another one. */
async function whenShown(): Promise<void> {
  if (document.hidden)
    await new Promise((resolve) => document.addEventListener('visibilitychange', resolve, { once: true }))
}

/** Its address follows when the map service has answered. */
export interface Place extends Position {
  address: string
}

interface Options {
  now: Readonly<Ref<number>>
  /**
   * Calls `locate`, and loads the day, which tells the places. Called by a tap that needs a position, and half a minute after
   * a position was found. After a failure, only a tap calls it.
   */
  refresh: () => unknown
  /** Whether the user may have come to a place since the last position was found. */
  mayHaveArrived: () => boolean
  /** The user does not want to turn positions on. */
  onDeclined: () => unknown
}

export function usePosition({ now, refresh, mayHaveArrived, onDeclined }: Options) {
  const position = shallowRef<Place>()
  const formatted_address = computed(() => position.value?.address ?? '')
  let dueAt = Infinity
  let foundAt = 0
  const isLooking = ref(false)
  /** The last tap. */
  let tappedAt = 0
  let lastAsked = 0
  const { testPermission, askAfter } = usePositionAccess(onDeclined)

  /** Whether the last position counts for a tap at `time` if the phone finds no new one. */
  function isEnoughAt(time: number): boolean {
    const longestAge = mayHaveArrived() ? MINUTE : LONGEST_AGE
    return time - longestAge <= foundAt && foundAt <= time + MINUTE
  }

  async function look(isLast: () => boolean): Promise<void> {
    try {
      const found = reactive<Place>({ ...(await device.getPosition()), address: '' })
      if (!isLast()) return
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
    } catch (error) {
      await whenShown()
      // Right after a tap that counts, the user would take the failure for that of the punch.
      const hasJustCounted = Date.now() <= tappedAt + MINUTE && isEnoughAt(tappedAt)
      if (!isLast() || hasJustCounted) return
      refuse(NOT_FOUND)
      void askAfter(error)
    }
  }

  /** Ends when the phone has found its position, or is unlikely to. What it finds later counts for the next tap. */
  async function locate(): Promise<void> {
    const asked = ++lastAsked
    const isLast = () => asked === lastAsked
    dueAt = Infinity
    isLooking.value = true
    await Promise.race([look(isLast), delay(LONGEST_SEARCH).then(whenShown)])
    if (isLast()) isLooking.value = false
  }

  /** Where the phone is at a tap. Looks for the position if need be, and gives nothing if no position counts. */
  async function findPlaceAt(time: number): Promise<Place | undefined> {
    tappedAt = time
    if (Math.abs(time - foundAt) > (mayHaveArrived() ? SHORT_WAY : MINUTE)) {
      if (!isLooking.value) refresh()
      const mask = holdMask('定位中')
      const isOver = () => !isLooking.value || (now.value >= time + SHORT_SEARCH && isEnoughAt(time))
      await new Promise((resolve) => watch(isOver, resolve, { once: true })).finally(holdBack())
      mask.release()
    }
    return isEnoughAt(time) ? position.value : undefined
  }

  watch(now, (time) => time >= dueAt && refresh())
  onScopeDispose(() => {
    lastAsked++
    position.value = undefined
    isLooking.value = false
  })

  return { position, formatted_address, locate, findPlaceAt, testPermission }
}
