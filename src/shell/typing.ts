import { refuse } from './toast'

/** The input whose letters an input method still holds. The `input` events of Safari before 16.4 do not tell. */
let composed: EventTarget | null = null
addEventListener('compositionstart', ({ target }) => (composed = target), true)
addEventListener('compositionend', () => (composed = null), true)

// Until a word is picked, an iPhone's Chinese keyboard writes "PVC" with thin blanks. Whoever goes on without one leaves them there.
const hasThinBlanks = (input: object) => 'value' in input && String(input.value).includes('\u2006')
addEventListener(
  'change',
  ({ target }) => {
    const input = target as HTMLInputElement
    if (!hasThinBlanks(input)) return
    input.value = input.value.replaceAll('\u2006', '')
    input.dispatchEvent(new InputEvent('input', { bubbles: true }))
  },
  true,
)

// A text area drops without a word what is pasted beyond its limit.
addEventListener('paste', ({ target, clipboardData }) => {
  if (!(target instanceof HTMLTextAreaElement) || target.maxLength < 0) return
  const { value, selectionStart, selectionEnd, maxLength } = target
  const pasted = clipboardData?.getData('text/plain').replaceAll('\r\n', '\n') ?? ''
  if (value.length - (selectionEnd - selectionStart) + pasted.length > maxLength)
    refuse(`最多输入${maxLength}个字，超出部分未填入`)
})

/** Some inputs report their text only when they lose the focus, and none reports the letters of an open input method sooner. */
export function finishTyping(): void {
  const input = document.activeElement
  if (!(input instanceof HTMLElement)) return
  if (isComposing(input) || hasThinBlanks(input) || 'reportsOnBlur' in input.dataset) input.blur()
}

export const isComposing = (input: EventTarget) => input === composed

/** Takes the letters that an input method still holds, and goes on typing. */
export function settleLetters(input: HTMLElement): void {
  if (!isComposing(input)) return
  input.blur()
  input.focus()
}

/**
 * Whether a key only picks a word of the input method. Only this code tells: in Safari the typing has ended by then, and the
 * search key of Android comes while the last word is still underlined.
 */
// eslint-disable-next-line @typescript-eslint/no-deprecated
export const picksWord = ({ keyCode }: KeyboardEvent) => keyCode === 229
