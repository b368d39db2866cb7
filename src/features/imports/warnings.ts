import { nextTick } from 'vue'
import { isRefusal, isUnshownFailure } from '@/server'
import { popup } from '@/store'

/** A tap may both leave an input and find the same fault as that input. Only one dialog opens then. */
export const warn = (content: string, title = '警告') => popup.openFailure({ title, content })

/** Waits until the user has read the warning about a name, then empties the input and returns to it. */
export async function refuseName(input: EventTarget | null, warning: Promise<unknown>, clear: () => void) {
  await warning
  clear()
  await nextTick()
  if (input instanceof HTMLElement) input.focus()
}

/** Shows that something has failed, with the server's reason if it gave one. Any other error is thrown on. */
export async function warnOfFailure(error: unknown, content: string, title: string) {
  if (!isUnshownFailure(error)) throw error
  const reason = isRefusal(error) ? error.msg : undefined
  return warn([content, reason].filter(Boolean).join('\n'), title)
}
