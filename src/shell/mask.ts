// The loading mask shows while there is a hold on it. A hold ends when the page that it was taken on closes,
// so neither Back nor a relaunch leaves the user behind the mask of a closed page.
import { computed, shallowRef } from 'vue'
import { delay } from '@/lib'
import { whileSet } from './inBackground'
import type { OpenPage } from './openPage'
import { noteLostAnswer } from './runningSaves'
import { pagesInSight } from './screen'
import { stack } from './stack'
import { LEAVE_DELAY } from './toast'

interface Hold {
  title: string
  page: OpenPage | undefined
  /** The mask waits for a read. It has no spinner while the page itself shows that it loads. */
  isReading: boolean
  /** The mask stays up for whatever comes next, until `hideLoading`. */
  isKept: boolean
}

const holds = shallowRef<readonly Hold[]>([])
const quiet = { isSet: false }
const liveHolds = computed(() => holds.value.filter(({ page }) => page && stack.value.includes(page)))

export const mask = computed(() => liveHolds.value.at(-1))
export const hasSpinner = computed(() =>
  liveHolds.value.some(({ isReading, page }) => !isReading || !page?.loadingParts.value),
)

export function holdMask(title = '', { isReading = false, page = pagesInSight(stack.value)[0] } = {}) {
  const hold: Hold = { title, page, isReading, isKept: false }
  if (!quiet.isSet) holds.value = [...liveHolds.value, hold]
  return {
    release(): void {
      holds.value = holds.value.filter((other) => other !== hold)
    },
    /** Leaves the mask up until `hideLoading`, or until a request ends. */
    keep(): void {
      hold.isKept = true
    },
  }
}

/** Leaves a success on a page that is about to close, or to begin anew, and so takes no taps meanwhile. */
export async function letToastBeRead(page: OpenPage): Promise<void> {
  const mask = holdMask('', { page })
  await delay(LEAVE_DELAY)
  mask.release()
}

/** For a write whose answer may be lost. Gives a function that shows the mask on the page that is in sight now. */
export function planMask(title: string) {
  const [page] = pagesInSight(stack.value)
  return () => {
    if (page) noteLostAnswer(page)
    return holdMask(title, { page })
  }
}

/** Requests that `run` sends at once show no mask: the user has not asked for them, and may go on meanwhile. */
export const withoutMask = <Result>(run: () => Result) => whileSet(quiet, run)

/** Takes down the mask, unless a running request still holds it. */
export function hideLoading(): void {
  holds.value = holds.value.filter((hold) => !hold.isKept)
}

/** The title of a mask that was left up, if there is one. */
export function keptMaskTitle(): string | undefined {
  return liveHolds.value.find((hold) => hold.isKept)?.title
}
