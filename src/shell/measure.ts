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
