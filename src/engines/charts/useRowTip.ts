import { shallowRef, type Ref } from 'vue'
import { useTapElsewhere } from './useTapElsewhere'

/** The tip of a tapped row, for a `RowTip` within `area`. A tap outside of `area` closes the tip. */
export function useRowTip<Row>(area: Readonly<Ref<HTMLElement | null>>) {
  const tip = shallowRef<{ row: Row; x: number; y: number }>()

  function show(row: Row, { clientX, clientY }: MouseEvent) {
    const { left = 0, top = 0 } = area.value?.getBoundingClientRect() ?? {}
    tip.value = { row, x: clientX - left, y: clientY - top }
  }

  useTapElsewhere(area, () => (tip.value = undefined))
  return { tip, show }
}
