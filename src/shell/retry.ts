// Fetches again by itself what failed on a weak network or without one.
import { delay, isWebAddress, SECOND, succeeds } from '@/lib'

/** Waits until the phone is online. If it seems to be online already, waits longer with each try. */
export async function whenWorthRetrying(tries: number): Promise<void> {
  if (navigator.onLine) await delay(SECOND * 2 ** tries)
  else await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }))
}

/** For what the app needs only later: fetches it in the end, however often the connection is lost. */
export async function keepFetching(fetchFile: () => Promise<unknown>): Promise<void> {
  for (let tries = 0; !(await succeeds(fetchFile())); tries++) await whenWorthRetrying(tries)
}

/** The pictures that have failed. `isAnswered` tells whether the server could be reached after the failure. */
const failures = new WeakMap<HTMLImageElement, { src: string; tries: number; isAnswered: boolean }>()

async function retry(picture: HTMLImageElement): Promise<void> {
  const { src } = picture
  const last = failures.get(picture)
  const { tries, isAnswered: wasAnswered } = last?.src === src ? last : { tries: 0, isAnswered: false }
  const isAnswered = await succeeds(fetch(src, { method: 'HEAD', mode: 'no-cors', cache: 'no-store' }))
  if (isAnswered && wasAnswered) return void picture.dispatchEvent(new Event('error'))
  failures.set(picture, { src, tries: tries + 1, isAnswered })
  if (!isAnswered) await whenWorthRetrying(tries)
  // By now, the picture may show something else or be gone.
  if (!picture.isConnected || picture.src !== src) return
  // Safari does not fetch an address again that the picture still has.
  picture.removeAttribute('src')
  picture.src = src
}

/**
 * Holds back the `error` of every picture, on a map and in a notice too, and fetches the picture again. Its owner may listen
 * to `stalled`, and gets the `error` only after the server was reached twice and still sent no picture.
 */
export function holdPictureFailure(event: Event): void {
  const picture = event.target
  if (!event.isTrusted || !(picture instanceof HTMLImageElement) || !isWebAddress(picture.src)) return
  // In an editor, fetching the picture again would count as an edit.
  if (picture.isContentEditable) return
  event.stopImmediatePropagation()
  picture.dispatchEvent(new Event('stalled'))
  void retry(picture)
}
