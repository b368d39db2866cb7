import { nextTick, watch, type WatchSource } from 'vue'

/** The elements that begin in sight. Of an element that begins above, its children are taken instead. */
function seenIn(parent: Element, top: number, bottom: number): Element[] {
  return [...parent.children].flatMap((child) => {
    const box = child.getBoundingClientRect()
    if (box.bottom <= top || box.top >= bottom) return []
    return box.top >= top ? child : seenIn(child, top, bottom)
  })
}

/**
 * Keeps the rows in sight where they are when others come or go above them; Safari does not do that by itself.
 * The list stands in a `ScrollView`. At the very top of the list, new rows come into sight, unless `evenAtTop`.
 */
export function useSteadyScroll(
  getList: () => Element | null | undefined,
  rows: WatchSource,
  evenAtTop = false,
) {
  const topOf = (element: Element) => element.getBoundingClientRect().top

  watch(rows, async () => {
    const list = getList()
    const scroller = list?.closest('.scroll-view')
    if (!list || !scroller) return
    const { top, bottom } = scroller.getBoundingClientRect()
    if (!evenAtTop && topOf(list) >= top) return

    const seen = seenIn(list, top, bottom).map((element) => ({ element, place: topOf(element) }))
    await nextTick()
    // The smallest shift counts: some rows may have moved elsewhere, or make room for new rows between them.
    const [shift = 0] = seen
      .flatMap(({ element, place }) => (element.isConnected ? topOf(element) - place : []))
      .sort((a, b) => Math.abs(a) - Math.abs(b))
    if (shift !== 0) scroller.scrollTop += shift
  })
}
