// Keeps taps from landing where the user did not aim: between two pages, and on the page,
// pop-up or mask that the first half of a double tap has just put under the finger.
import { drawnPages, isFetchingPage } from './screen'
import { stack } from './stack'
import { finishTyping } from './typing'

const DOUBLE_TAP_MS = 300
const DOUBLE_TAP_PX = 24

/** On iOS a tap on a button leaves the focus where it was, and a save would miss the text that is being typed. */
function leavesInput({ target }: MouseEvent): boolean {
  return (
    target !== document.activeElement && !(target instanceof Element && target.closest('[data-keeps-focus]'))
  )
}

/** The top page, and whether the tap is on a pop-up, on its mask or on the page itself. */
function placeOf({ target }: MouseEvent): string {
  const layer = ['.van-popup', '.van-overlay'].find(
    (kind) => target instanceof Element && target.closest(kind),
  )
  return `${drawnPages.value.at(-1)?.id ?? ''} ${layer ?? ''}`
}

/** A button that adds or removes a line says so: whatever is under the finger afterwards was not aimed at. */
function movesThings({ target }: MouseEvent): boolean {
  return target instanceof Element && target.closest('[data-taps-once]') !== null
}

/** The next page's file may never come. The mask hands such a tap on to the back arrow below it. */
const givesUp = ({ target }: MouseEvent) =>
  isFetchingPage.value && target instanceof Element && target.closest('[data-leaves], .mask') !== null

export function createTapGuard() {
  let isFinger = false
  let last: { time: number; x: number; y: number; place?: string } | undefined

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
      const place = placeOf(click)
      const isMoving = drawnPages.value !== stack.value && !givesUp(click)
      if (isMoving || (isSecondHalf(click) && place !== last?.place)) {
        click.stopPropagation()
        click.preventDefault()
        // A mouse's double click has also selected the text that came under it.
        getSelection()?.removeAllRanges()
      } else {
        // One that the mask hands on says nothing of where the finger was.
        if (click.detail > 0) {
          last = {
            time: click.timeStamp,
            x: click.clientX,
            y: click.clientY,
            place: movesThings(click) ? undefined : place,
          }
        }
        if (leavesInput(click)) finishTyping()
      }
    },
  }
}
