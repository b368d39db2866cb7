/** Some inputs report their text, and the letters of an open input method, only when they lose the focus. */
export function finishTyping(): void {
  const input = document.activeElement
  if (input instanceof HTMLElement && 'reportsOnBlur' in input.dataset) input.blur()
}
