// Stops taps that land where the user did not aim: while one page gives way to the next, and on a page,
// pop-up or mask that the previous tap has just put under the finger.
import { topLayer } from './focus'
import { drawnPages, isFetchingPage } from './screen'
import { stack } from './stack'
import { finishTyping } from './typing'

const DOUBLE_TAP_MS = 300
/** A mouse's double click may take as long as this. */
const DOUBLE_CLICK_MS = 500
const DOUBLE_TAP_PX = 24

const isOn = ({ target }: MouseEvent, kind: string) =>
  target instanceof Element && target.closest(kind) !== null

/** On iOS a tap on a button leaves the focus where it was, and a save would miss the text that is being typed. */
const leavesInput = (click: MouseEvent) =>
  !document.activeElement?.contains(click.target as Node) && !isOn(click, '[data-keeps-focus]')

/** The top page, and what lies over it. */
const screenId = () => `${drawnPages.value.at(-1)?.id ?? ''} ${topLayer()?.id ?? ''}`

/** What a tap may bring under the finger: the clear mark of the input that it enters, a pop-up, and the mask around that. */
const BROUGHT = ['[data-keeps-focus]', '.van-popup', '.van-overlay']

/** Whether the tap is on one of these, or on the page itself. */
const placeOf = (click: MouseEvent) => `${screenId()} ${BROUGHT.find((kind) => isOn(click, kind)) ?? ''}`

/** A button that adds or removes a line has this mark. The user did not aim at what is under the finger afterwards. */
const movesThings = (click: MouseEvent) => isOn(click, '[data-taps-once]')

/** The next page's file may never come, so Back must work meanwhile. The mask hands the tap on to the back arrow. */
const givesUp = (click: MouseEvent) => isFetchingPage.value && isOn(click, '[data-leaves], .mask')

export function createTapGuard() {
  let isFinger = false
  /** What was under the finger as it came down. */
  let pressed: EventTarget | null = null
  let last: { time: number; x: number; y: number; screen: string; place?: string } | undefined

  /** Whether the previous tap has just changed what the user aimed at. */
  function isStray(click: MouseEvent): boolean {
    // A click by a key or a screen reader has no position to compare.
    if (click.detail === 0) return false
    const isElsewhere = placeOf(click) !== last?.place
    // Somebody who goes back through several pages clicks the same arrow faster than that.
    const longest = isFinger || isOn(click, '[data-leaves]') ? DOUBLE_TAP_MS : DOUBLE_CLICK_MS
    if (last && click.timeStamp - last.time >= longest) return false
    // Safari does not count the taps of a finger in `detail`.
    if (!isFinger || !last) return click.detail > 1 && isElsewhere
    if (Math.hypot(click.clientX - last.x, click.clientY - last.y) < DOUBLE_TAP_PX) return isElsewhere
    return screenId() !== last.screen && !isOn(click, '[data-leaves]')
  }

  /** At its end, an input that is entered brings a clear mark under the finger. The click then counts for what surrounds both. */
  const entersInput = ({ target }: MouseEvent) =>
    pressed === document.activeElement && (target as Node).contains(document.activeElement)

  return {
    notePointer: (event: PointerEvent) => {
      isFinger = event.pointerType === 'touch'
      pressed = event.target
    },

    guardClick: (click: MouseEvent) => {
      const isMoving = drawnPages.value !== stack.value && !givesUp(click)
      if (isMoving || isStray(click)) {
        click.stopPropagation()
        click.preventDefault()
        // A mouse's double click has also selected the text that came under it. An input keeps its caret: without it, Safari
        // would take no letters.
        const selection = getSelection()
        if (selection?.type === 'Range') selection.removeAllRanges()
      } else {
        // A click that the mask has handed on does not tell where the finger was.
        if (click.detail > 0) {
          last = {
            time: click.timeStamp,
            x: click.clientX,
            y: click.clientY,
            screen: screenId(),
            place: movesThings(click) ? undefined : placeOf(click),
          }
        }
        if (leavesInput(click) && !entersInput(click)) finishTyping()
      }
    },
  }
}
