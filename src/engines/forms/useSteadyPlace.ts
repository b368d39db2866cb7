import { onMounted, onUnmounted, type Ref } from 'vue'
import { afterPaint } from '@/lib'
import { scrollerOf } from '@/shell'

/** So far down in what shows, as parts of its height, something to hold on to is looked for. */
const LOOKED_AT = [0.02, 0.25, 0.5, 0.75]

/**
 * What was touched last, or else what is read, stays where it is while fields above it come, go or are drawn, and when
 * the phone is turned. Not every browser cares for the first by itself, and none for the last.
 */
export function useSteadyPlace(root: Readonly<Ref<HTMLElement | null>>): void {
  let view: Element | null = null
  let held: { line: Element; top: number; isTouched: boolean } | undefined

  const topOf = (line: Element) => line.getBoundingClientRect().top - (view?.getBoundingClientRect().top ?? 0)

  function hold(line: Element, isTouched = false): void {
    held = { line, top: topOf(line), isTouched }
  }

  function holdTouched({ target }: Event): void {
    if (target instanceof Element) hold(target.closest('.kw-field') ?? target, true)
  }

  /** A line with words, and not the room of fields that are still to be drawn. */
  function findRead(): Element | undefined {
    if (!view) return undefined
    const { left, top, width, height } = view.getBoundingClientRect()
    for (const part of LOOKED_AT) {
      const line = document.elementFromPoint(left + width * 0.15, top + height * part)
      if (line?.textContent && line.clientHeight < height && view.contains(line)) return line
    }
    return undefined
  }

  function follow(): void {
    if (!view) return
    const top = held?.isTouched && held.line.isConnected ? topOf(held.line) : -1
    if (held && top >= 0 && top < view.clientHeight) return void (held.top = top)
    const read = view.scrollTop > 0 ? findRead() : undefined
    if (read) hold(read)
    else held = undefined
  }

  function keep(): void {
    if (!view || !held?.line.getClientRects().length) return
    // A phone on its side shows less.
    const top = held.top < view.clientHeight ? held.top : view.clientHeight / 2
    view.scrollBy(0, topOf(held.line) - top)
  }

  const sizes = new ResizeObserver(keep)

  onMounted(async () => {
    // The first fields are painted without waiting for this.
    await afterPaint()
    if (!root.value) return
    view = scrollerOf(root.value)
    view?.addEventListener('scroll', follow, { passive: true })
    for (const type of ['pointerdown', 'focusin']) root.value.addEventListener(type, holdTouched)
    sizes.observe(root.value)
  })
  onUnmounted(() => {
    view?.removeEventListener('scroll', follow)
    sizes.disconnect()
  })
}
