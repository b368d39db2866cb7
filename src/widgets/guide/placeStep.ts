interface Box {
  left: number
  top: number
  width: number
  height: number
}

export const TIP_WIDTH = 200
const MARGIN = 5
const GAP = 15

/** Where the highlight and the tip of a step go, in px from the column's corner. */
export function placeStep(element: Box, tipHeight: number, column: { width: number; height: number }) {
  const left = element.left <= 0 ? MARGIN : element.left
  const width = Math.min(
    element.left <= 0 ? element.width - 2 * MARGIN : element.width,
    column.width - 2 * MARGIN,
  )
  const top = element.top <= 0 ? MARGIN : element.top
  const bottom = Math.min(element.top + element.height, column.height - MARGIN)

  const isAbove = bottom + GAP + tipHeight > column.height
  const tipLeft = Math.min(left, column.width - TIP_WIDTH - MARGIN)
  return {
    highlight: { left, top, width, height: bottom - top },
    tip: { left: tipLeft, top: isAbove ? Math.max(top - GAP - tipHeight, MARGIN) : bottom + GAP },
    /** From the tip's left edge. */
    arrowLeft: Math.min(Math.max(left + width / 2 - tipLeft, 16), TIP_WIDTH - 16),
    isAbove,
  }
}
