// Whatever lies over a page takes the focus, keeps it, and gives it back.
import { nextTick, onWatcherCleanup, useId, watch, type Ref } from 'vue'

/** A tap on the mask closes the layer, and a keyboard has Escape for that. Vant's types know no attributes here. */
const overlayProps: object = { 'aria-label': '关闭弹层', tabindex: -1 }

/** Lowest first. */
let layers: readonly HTMLElement[] = []
let sealed: readonly Element[] = []

/** A layer covers its parent's first child, and the last one all others. What is covered is out of reach. */
function setLayers(next: typeof layers): void {
  layers = next
  const covered = [...layers.map((layer) => layer.parentElement?.firstElementChild), ...layers.slice(0, -1)]
  for (const name of ['inert', 'aria-hidden']) {
    for (const element of sealed) element.removeAttribute(name)
    for (const element of covered) element?.setAttribute(name, 'true')
  }
  sealed = covered.flatMap((element) => element ?? [])
}

export const topLayer = () => layers.at(-1)

/** Not to an input, which would bring the keyboard. */
export function giveFocusTo(element: Element | null | undefined): void {
  if (element instanceof HTMLElement && !element.matches('input, textarea'))
    element.focus({ preventScroll: true })
}

/** Gives what has to be bound to a pop-up of Vant's. Another element needs only the `id`, beside what it covers. */
export function holdFocus(isShown: Ref<boolean>) {
  const id = useId()

  watch(
    isShown,
    async (shown) => {
      if (!shown) return
      const opener = document.activeElement
      let layer: HTMLElement | null = null
      onWatcherCleanup(() => {
        setLayers(layers.filter((other) => other !== layer))
        giveFocusTo(opener)
      })
      await nextTick()
      if (isShown.value) layer = document.getElementById(id)
      if (!layer) return
      giveFocusTo(layer.querySelector('[role$=dialog], [role=menuitem]') ?? layer)
      setLayers([...layers, layer])
    },
    { immediate: true },
  )

  return { id, tabindex: -1, overlayProps }
}
