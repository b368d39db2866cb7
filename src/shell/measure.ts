const column = () => (document.getElementById('app') ?? document.documentElement).getBoundingClientRect()

/** The size of the app's column in px. In a wide window, the column is narrower than the window. */
export function getWindowSize(): { width: number; height: number } {
  const { width, height } = column()
  return { width, height }
}

export function isElementInViewport(element: Element | null | undefined): boolean {
  if (!element) return false
  const [box, view] = [element.getBoundingClientRect(), column()]
  return box.top <= view.bottom && box.bottom >= view.top && box.left <= view.right && box.right >= view.left
}

export function isClickInElement(
  element: Element | null | undefined,
  { x, y }: { x: number; y: number },
): boolean {
  const box = element?.getBoundingClientRect()
  return box !== undefined && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom
}

/** The nearest element that scrolls, from this one upwards, or null if that is the window. */
export function scrollerOf(element: Element | null): Element | null {
  if (!element || /auto|scroll/.test(getComputedStyle(element).overflowY)) return element
  return scrollerOf(element.parentElement)
}

/** Tells when an element comes within so many screens of the visible part, and when it leaves. Gives a function to stop. */
export function watchNearness(
  element: Element,
  screens: number,
  tell: (isNear: boolean) => void,
): () => void {
  const observer = new IntersectionObserver(
    (entries) => tell(entries.at(-1)?.isIntersecting ?? false),
    // `rootMargin` has no effect unless `root` is the scroller itself.
    { root: scrollerOf(element), rootMargin: `${screens * 100}% 0px` },
  )
  observer.observe(element)
  return () => observer.disconnect()
}
