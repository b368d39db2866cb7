import { nextTick, watch, type Ref, type WatchSource } from 'vue'

/**
 * Keeps the rows in sight where they are when others come or go above them; Safari does not do that by itself.
 * `list` holds the rows and stands in a `ScrollView`. At its very top a list shows what comes, unless `evenAtTop`.
 */
export function useSteadyScroll(
  list: Readonly<Ref<HTMLElement | null>>,
  rows: WatchSource,
  evenAtTop = false,
) {
  // By its lower edge, since a row may gain or lose a date at its top.
  const placeOf = (row: Element) => row.getBoundingClientRect().bottom

  watch(rows, async () => {
    const scroller = list.value?.closest<HTMLElement>('.scroll-view')
    if (!list.value || !scroller) return
    scroller.style.overflowAnchor = 'none'
    const { top } = scroller.getBoundingClientRect()
    if (!evenAtTop && list.value.getBoundingClientRect().top >= top) return

    // Several, because the first may be the one that goes.
    const all = [...list.value.children]
    const first = all.findIndex((row) => placeOf(row) > top)
    const anchors = all.slice(first, first + 3).map((row) => ({ row, place: placeOf(row) }))
    await nextTick()
    const [shift = 0] = anchors
      .flatMap(({ row, place }) => (row.isConnected ? placeOf(row) - place : []))
      .sort((a, b) => Math.abs(a) - Math.abs(b))
    if (shift !== 0) scroller.scrollTop += shift
  })
}
