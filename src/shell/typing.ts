/** The input whose letters an input method still holds. */
let composed: EventTarget | null = null
addEventListener('compositionstart', ({ target }) => (composed = target), true)
addEventListener('compositionend', () => (composed = null), true)

/** Some inputs report their text only when they lose the focus, and none reports the letters of an open input method sooner. */
export function finishTyping(): void {
  const input = document.activeElement
  if (input instanceof HTMLElement && (input === composed || 'reportsOnBlur' in input.dataset)) input.blur()
}
