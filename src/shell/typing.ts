/** Some inputs report their text, with the letters of an input method, only once they are left. */
export function finishTyping(): void {
  const input = document.activeElement
  if (input instanceof HTMLElement && 'reportsOnBlur' in input.dataset) input.blur()
}
