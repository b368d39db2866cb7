import { onUnmounted, watch, type Ref } from 'vue'
import { afterPaint } from '@/lib'
import { scrollerOf } from '@/shell'

/** Where `findRead` looks for a line, as parts of the visible height. */
const LOOKED_AT = [0.02, 0.25, 0.5, 0.75]

/**
 * Keeps the line that the user reads in its place when fields above it come, go or are drawn. Not every browser does so by
 * itself.
 */
export function useSteadyPlace(root: Readonly<Ref<HTMLElement | null>>): void {
  let view: Element | null = null
  let held: { line: Element; top: number } | undefined

  const topOf = (line: Element) => line.getBoundingClientRect().top - (view?.getBoundingClientRect().top ?? 0)

  /** A line with words, and not the room of fields that are still to be drawn. */
  function findRead(): Element | undefined {
    if (!view || view.scrollTop === 0) return undefined
    const { left, top, width, height } = view.getBoundingClientRect()
    for (const part of LOOKED_AT) {
      const line = document.elementFromPoint(left + width * 0.15, top + height * part)
      if (line?.textContent && line.clientHeight < height && view.contains(line)) return line
    }
    return undefined
  }

  function hold(): void {
    const line = findRead()
    held = line && { line, top: topOf(line) }
  }

  function keep(): void {
    if (held?.line.getClientRects().length) view?.scrollBy(0, topOf(held.line) - held.top)
  }

  const sizes = new ResizeObserver(keep)

  async function startHolding(): Promise<void> {
    // The first fields are painted without waiting for this.
    await afterPaint()
    if (!root.value) return
    view = scrollerOf(root.value)
    view?.addEventListener('scroll', hold, { passive: true })
    // On a slow phone, the user may have scrolled before this.
    hold()
    sizes.observe(root.value)
  }

  watch(root, startHolding, { flush: 'post', once: true })
  onUnmounted(() => {
    view?.removeEventListener('scroll', hold)
    sizes.disconnect()
  })
}
