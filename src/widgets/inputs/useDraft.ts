import { ref, watch, type Ref } from 'vue'

/** What an input shows: the page's text, and then what is typed, so that a redraw cannot take the typing back. */
export function useDraft(getText: () => string): Ref<string> {
  const draft = ref(getText())
  watch(getText, (text) => (draft.value = text))
  return draft
}

/** The text of the input that an event comes from, with the letters that an input method is still composing. */
export function typedText({ target }: Event): string {
  return (target as HTMLInputElement).value
}
