// A layer is a pop-up, or whatever else lies over a page. It takes the focus, keeps it, and gives it back when it closes.
import { nextTick, onWatcherCleanup, shallowRef, useId, watch, type Ref } from 'vue'

/** The Tab key skips a layer's mask, since Escape closes the layer, too. Vant's types know no attributes here. */
const overlayProps: object = { 'aria-label': '关闭弹层', tabindex: -1 }

/** The open layers, lowest first. */
const layers = shallowRef<readonly HTMLElement[]>([])
let sealed: readonly Element[] = []

/** Every layer covers its parent's first child, and the top layer covers all others. What is covered becomes inert. */
function setLayers(next: readonly HTMLElement[]): void {
  layers.value = next
  const covered = [...next.map((layer) => layer.parentElement?.firstElementChild), ...next.slice(0, -1)]
  for (const name of ['inert', 'aria-hidden']) {
    for (const element of sealed) element.removeAttribute(name)
    for (const element of covered) element?.setAttribute(name, 'true')
  }
  sealed = covered.flatMap((element) => element ?? [])
}

export const topLayer = () => layers.value.at(-1)

/** Skips an input, since its focus would open the on-screen keyboard. */
export function giveFocusTo(element: Element | null | undefined): void {
  if (element instanceof HTMLElement && !element.matches('input, textarea'))
    element.focus({ preventScroll: true })
}

/** Gives what to bind to a Vant pop-up. Any other element needs only the `id`, and must stand beside what it covers. */
export function holdFocus(isShown: Ref<boolean>) {
  const id = useId()

  watch(
    isShown,
    async (shown) => {
      if (!shown) return
      const opener = document.activeElement
      let layer: HTMLElement | null = null
      onWatcherCleanup(() => {
        setLayers(layers.value.filter((other) => other !== layer))
        giveFocusTo(opener)
      })
      await nextTick()
      if (isShown.value) layer = document.getElementById(id)
      if (!layer) return
      giveFocusTo(layer.querySelector('[role$=dialog], [role=menuitem]') ?? layer)
      setLayers([...layers.value, layer])
    },
    { immediate: true },
  )

  return { id, tabindex: -1, overlayProps }
}
