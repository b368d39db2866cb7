/**
 * For what is about to leave the screen: a browser goes on fetching its pictures and videos, which on a slow network hold up
 * whatever the user opens next.
 */
export function endDownloads(leaving: Element | null | undefined): void {
  for (const medium of leaving?.querySelectorAll<HTMLImageElement | HTMLVideoElement>('img, video') ?? []) {
    // An editor still reports what it holds.
    if (medium.isContentEditable || (medium instanceof HTMLImageElement && medium.complete)) continue
    medium.removeAttribute('src')
    if (medium instanceof HTMLVideoElement) medium.load()
  }
}
