import { onUnmounted, watch, type Ref } from 'vue'
import { afterPaint } from '@/lib'
import { scrollerOf } from '@/shell'

/** Where `findRead` looks for a line, as parts of the visible height. */
const LOOKED_AT = [0.02, 0.25, 0.5, 0.75]

/**
 * Keeps one line in its place: the line that the user has touched last, or else the line that they read. It stays there when
 * fields above it come, go or are drawn, which not every browser does by itself, and when the phone is turned, which none
 * does.
 */
export function useSteadyPlace(root: Readonly<Ref<HTMLElement | null>>) {
  let view: Element | null = null
  let held: { line: Element; top: number; isTouched: boolean; room: number } | undefined

  const topOf = (line: Element) => line.getBoundingClientRect().top - (view?.getBoundingClientRect().top ?? 0)

  /** At the next scroll, a line that was not touched gives way to the line that the user then reads. */
  function hold(line: Element, isTouched: boolean): void {
    held = { line, top: topOf(line), isTouched, room: view?.clientHeight ?? 0 }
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

  function holdInSight(): void {
    if (!view) return
    const top = held?.isTouched && held.line.isConnected ? topOf(held.line) : -1
    if (held && top >= 0 && top < view.clientHeight) return hold(held.line, true)
    const read = view.scrollTop > 0 ? findRead() : undefined
    if (read) hold(read, false)
    else held = undefined
  }

  function keep(): void {
    if (!view || !held?.line.getClientRects().length) return
    const [room, lineHeight] = [view.clientHeight, held.line.clientHeight]
    // A phone on its side shows less.
    const isCutOff = room < held.room && held.top + lineHeight > room
    view.scrollBy(0, topOf(held.line) - (isCutOff ? Math.max(0, room - lineHeight) / 2 : held.top))
  }

  const sizes = new ResizeObserver(keep)

  async function startHolding(): Promise<void> {
    // The first fields are painted without waiting for this.
    await afterPaint()
    if (!root.value) return
    view = scrollerOf(root.value)
    view?.addEventListener('scroll', holdInSight, { passive: true })
    // On a slow phone, the user may have scrolled before this.
    holdInSight()
    for (const type of ['pointerdown', 'focusin']) root.value.addEventListener(type, holdTouched)
    sizes.observe(root.value)
  }

  watch(root, startHolding, { flush: 'post', once: true })
  onUnmounted(() => {
    view?.removeEventListener('scroll', holdInSight)
    sizes.disconnect()
  })

  return { hold }
}
