// What a weak line did not bring, or none at all, is asked for again by itself.
import { delay, isWebAddress, SECOND } from '@/lib'

/** Waits for a line; where there seems to be one that does not hold, longer with each try. */
export async function whenWorthRetrying(tries: number): Promise<void> {
  if (navigator.onLine) await delay(SECOND * 2 ** tries)
  else await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }))
}

/** The pictures that have failed, each with what it was to show. */
const failures = new WeakMap<HTMLImageElement, { src: string; tries: number; isAnswered: boolean }>()

const isReached = (url: string) =>
  fetch(url, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }).then(
    () => true,
    () => false,
  )

async function retry(picture: HTMLImageElement): Promise<void> {
  const { src } = picture
  const last = failures.get(picture)
  const { tries, isAnswered: wasAnswered } = last?.src === src ? last : { tries: 0, isAnswered: false }
  const isAnswered = await isReached(src)
  if (isAnswered && wasAnswered) return void picture.dispatchEvent(new Event('error'))
  failures.set(picture, { src, tries: tries + 1, isAnswered })
  if (!isAnswered) await whenWorthRetrying(tries)
  // It may show something else by now, or be gone.
  if (picture.isConnected && picture.src === src) picture.src = src
}

/**
 * Hears of each picture's failure before its owner does, on a map and in a notice too. The owner may listen to `stalled`,
 * and gets the `error` only once the server has been reached twice, and there still was no picture.
 */
export function holdPictureFailure(event: Event): void {
  const picture = event.target
  if (!event.isTrusted || !(picture instanceof HTMLImageElement) || !isWebAddress(picture.src)) return
  // In an editor, it would count as an edit.
  if (picture.isContentEditable) return
  event.stopImmediatePropagation()
  picture.dispatchEvent(new Event('stalled'))
  void retry(picture)
}
