// Keeps taps from landing where the user did not aim: between two pages, and on the page
// that the first half of a double tap has just opened.
import { drawnPages } from './screen'
import { stack } from './stack'

const DOUBLE_TAP_MS = 300
const DOUBLE_TAP_PX = 24

export function createTapGuard() {
  let isFinger = false
  let last: { time: number; x: number; y: number; pageId: number | undefined } | undefined

  function isSecondHalf(click: MouseEvent): boolean {
    // A key or a screen reader has no place on the screen to be compared.
    if (click.detail === 0) return false
    // Safari does not count the taps of a finger.
    if (!isFinger || !last) return click.detail > 1
    const distance = Math.hypot(click.clientX - last.x, click.clientY - last.y)
    return click.timeStamp - last.time < DOUBLE_TAP_MS && distance < DOUBLE_TAP_PX
  }

  return {
    notePointer: (event: PointerEvent) => {
      isFinger = event.pointerType === 'touch'
    },

    guardClick: (click: MouseEvent) => {
      const pageId = drawnPages.value.at(-1)?.id
      const isMoving = drawnPages.value !== stack.value
      if (isMoving || (isSecondHalf(click) && pageId !== last?.pageId)) {
        click.stopPropagation()
        click.preventDefault()
      } else {
        last = { time: click.timeStamp, x: click.clientX, y: click.clientY, pageId }
      }
    },
  }
}
