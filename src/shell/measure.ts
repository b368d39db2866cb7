const column = () => (document.getElementById('app') ?? document.documentElement).getBoundingClientRect()

/** The size of the app's column in px, which in a wide window is not the window's. */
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

/** What an element scrolls in, if that is not the window. */
export function scrollerOf(element: Element | null): Element | null {
  if (!element || /auto|scroll/.test(getComputedStyle(element).overflowY)) return element
  return scrollerOf(element.parentElement)
}

/** Tells whenever an element comes near what shows or leaves it, by so many screens. Gives the function that ends this. */
export function watchNearness(
  element: Element,
  screens: number,
  tell: (isNear: boolean) => void,
): () => void {
  const observer = new IntersectionObserver(
    (entries) => tell(entries.at(-1)?.isIntersecting ?? false),
    // Only margins of the scroller itself count.
    { root: scrollerOf(element), rootMargin: `${screens * 100}% 0px` },
  )
  observer.observe(element)
  return () => observer.disconnect()
}
