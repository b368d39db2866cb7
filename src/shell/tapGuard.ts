// Stops taps that land where the user did not aim: while one page gives way to the next, on a page or pop-up that has only just
// come up, and with the second half of a double tap.
import { watch } from 'vue'
import { topLayer } from './focus'
import { drawnPages, isFetchingPage } from './screen'
import { stack } from './stack'
import { finishTyping } from './typing'

const DOUBLE_TAP_MS = 300
const DOUBLE_TAP_PX = 24
/** Nobody aims at a page or pop-up that has shown for less than this. */
const AIM_MS = 300

const isOn = ({ target }: MouseEvent, kind: string) =>
  target instanceof Element && target.closest(kind) !== null

/** On iOS a tap on a button leaves the focus where it was, and a save would miss the text that is being typed. */
const leavesInput = (click: MouseEvent) =>
  !document.activeElement?.contains(click.target as Node) && !isOn(click, '[data-keeps-focus]')

/** The next page's file may never come, so Back must work meanwhile. The mask hands the tap on to the back arrow. */
const givesUp = (click: MouseEvent) => isFetchingPage.value && isOn(click, '[data-leaves], .mask')

export function createTapGuard() {
  let isFinger = false
  /** What was under the finger as it came down. */
  let pressed: EventTarget | null = null
  let last: { time: number; x: number; y: number; target: Element } | undefined
  let shownAt = -Infinity

  watch([() => drawnPages.value.at(-1), topLayer], () => (shownAt = performance.now()), { flush: 'post' })

  function isSecondHalf(click: MouseEvent): boolean {
    if (!last || isOn(click, '[data-repeats], video')) return false
    const isSoon = click.timeStamp - last.time < DOUBLE_TAP_MS
    // Safari does not count the taps of a finger in `detail`.
    if (isFinger) return isSoon && Math.hypot(click.clientX - last.x, click.clientY - last.y) < DOUBLE_TAP_PX
    // A mouse's double click may take longer. But whoever goes back through several pages clicks as fast as that.
    return click.detail % 2 === 0 && (isSoon || !isOn(click, '[data-leaves]'))
  }

  /** After a tap on a label, the browser also clicks what the label belongs to. */
  const followsLabel = ({ target }: MouseEvent) =>
    target !== last?.target && last?.target.closest('label')?.control === target

  /** Such as a tap that was still meant for the page that a save has closed. */
  const isTooSoon = (click: MouseEvent) =>
    isFinger && click.timeStamp < shownAt + AIM_MS && !isOn(click, '[data-leaves]')

  /** At its end, an input that is entered brings a clear mark under the finger. The click then counts for what surrounds both. */
  const entersInput = ({ target }: MouseEvent) =>
    pressed === document.activeElement && (target as Node).contains(document.activeElement)

  function drop(click: MouseEvent): void {
    click.stopPropagation()
    click.preventDefault()
    // A mouse's double click has also selected a word of the page that has come under it. An input keeps its caret: without it,
    // Safari would take no letters.
    const selection = getSelection()
    if (last && last.time < shownAt && selection?.type === 'Range') selection.removeAllRanges()
  }

  return {
    notePointer: (event: PointerEvent) => {
      isFinger = event.pointerType === 'touch'
      pressed = event.target
    },

    guardClick: (click: MouseEvent) => {
      const isMoving = drawnPages.value !== stack.value && !givesUp(click)
      // A click by a key or a screen reader, or one that the mask has handed on, does not tell where a finger was.
      const isTap = click.detail > 0 && !followsLabel(click)
      if (isMoving || (isTap && (isSecondHalf(click) || isTooSoon(click)))) return drop(click)
      if (isTap)
        last = { time: click.timeStamp, x: click.clientX, y: click.clientY, target: click.target as Element }
      if (leavesInput(click) && !entersInput(click)) finishTyping()
    },
  }
}
