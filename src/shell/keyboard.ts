// The keyboard on the screen takes its room from the app, and what is typed into stays in sight.
import { getWindowSize } from './measure'

const TYPED_IN = 'input, textarea, [contenteditable=true]'
/** Of a text that is too long to be shown whole: the lines above and below the cursor, in px. */
const AROUND_CURSOR = 32

let height = Infinity
/** Where a finger has put the cursor, in px below the upper edge. */
let cursor: { typedIn: Element; depth: number } | undefined

export function noteCursor({ target, clientY }: PointerEvent): void {
  const typedIn = target instanceof Element && target.closest(TYPED_IN)
  if (typedIn) cursor = { typedIn, depth: clientY - typedIn.getBoundingClientRect().top }
}

/** iPhones leave the page as it is, and only show less of it. So the app is made to fill just that part. */
function fillWhatShows(): void {
  const { clientHeight, style } = document.documentElement
  const { height: shown = clientHeight, pageTop = 0, scale = 1 } = window.visualViewport ?? {}
  // Whoever has zoomed in sees less of it, too.
  const isPartial = scale < 1.01 && shown < clientHeight - 1
  style.setProperty('--screen-height', isPartial ? `${shown}px` : '')
  style.setProperty('--screen-top', isPartial ? `${pageTop}px` : '')
}

/** What has to be seen of it. */
function edgesOf(typedIn: Element): [top: number, bottom: number] {
  const { top, bottom } = typedIn.getBoundingClientRect()
  if (bottom - top < height / 2) return [top, bottom]
  const middle = top + (cursor?.typedIn === typedIn ? cursor.depth : 0)
  return [Math.max(top, middle - AROUND_CURSOR), Math.min(bottom, middle + AROUND_CURSOR)]
}

function isCovered(typedIn: Element): boolean {
  const { left, width } = typedIn.getBoundingClientRect()
  const [top, bottom] = edgesOf(typedIn)
  // The next line may begin within the last px.
  return [top + 2, bottom - 2].some((y) => !typedIn.contains(document.elementFromPoint(left + width / 2, y)))
}

/** There is room around it then, for its title and for what the page suggests. */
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
