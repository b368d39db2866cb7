// The app shrinks when the on-screen keyboard opens, and the input that the user types into stays in sight.
import { getWindowSize } from './measure'

const TYPED_IN = 'input, textarea, [contenteditable=true]'
/** How much of a long text has to be seen above and below the cursor, in px. */
const AROUND_CURSOR = 32

let height = Infinity
/** Where a finger has put the cursor, in px below the upper edge of the input. */
let cursor: { typedIn: Element; depth: number } | undefined

export function noteCursor({ target, clientY }: PointerEvent): void {
  const typedIn = target instanceof Element && target.closest(TYPED_IN)
  if (!typedIn) return
  // A touch below the text of an editor puts the cursor at the text's end.
  const end = typedIn.lastElementChild?.getBoundingClientRect().bottom ?? Infinity
  cursor = { typedIn, depth: Math.min(clientY, end) - typedIn.getBoundingClientRect().top }
}

/** iPhones do not shrink the web page, but show only a part of it. So the app is made to fill just that part. */
function fillWhatShows(): void {
  const { clientHeight, style } = document.documentElement
  const { height: shown = clientHeight, pageTop = 0, scale = 1 } = window.visualViewport ?? {}
  // A user who has zoomed in also sees only a part, and the app must not shrink for that.
  const isPartial = scale < 1.01 && shown < clientHeight - 1
  style.setProperty('--screen-height', isPartial ? `${shown}px` : '')
  style.setProperty('--screen-top', isPartial ? `${pageTop}px` : '')
  // The keyboard covers the phone's home bar, but the browser still counts it.
  style.setProperty('--safe-bottom', isPartial ? '0px' : '')
}

/** The edges of what has to be seen: the whole input, or the lines around the cursor if it is too high. */
function edgesOf(typedIn: Element): [top: number, bottom: number] {
  const { top, bottom } = typedIn.getBoundingClientRect()
  if (bottom - top < height / 2) return [top, bottom]
  const middle = top + (cursor?.typedIn === typedIn ? cursor.depth : 0)
  return [Math.max(top, middle - AROUND_CURSOR), Math.min(bottom, middle + AROUND_CURSOR)]
}

function isCovered(typedIn: Element): boolean {
  const { left, width } = typedIn.getBoundingClientRect()
  const [top, bottom] = edgesOf(typedIn)
  // The outermost px may already belong to the next line of the page.
  return [top + 2, bottom - 2].some((y) => !typedIn.contains(document.elementFromPoint(left + width / 2, y)))
}

/** In the middle, there is room around the input for its title and for the page's suggestions. */
function bringToMiddle(typedIn: Element): void {
  for (let view = typedIn.parentElement; view && view !== document.body; view = view.parentElement) {
    const [top, bottom] = edgesOf(typedIn)
    const box = view.getBoundingClientRect()
    view.scrollTop += (top + bottom - box.top - box.bottom) / 2
  }
}

export function makeRoomForKeyboard(): void {
  fillWhatShows()
  const before = height
  height = getWindowSize().height
  const typedIn = document.activeElement?.closest(TYPED_IN)
  if (typedIn && height < before && isCovered(typedIn)) bringToMiddle(typedIn)
}
