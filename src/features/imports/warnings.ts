import { nextTick } from 'vue'
import { isRefusal, isUnshownFailure } from '@/server'
import { popup } from '@/store'

/** An input that is left and the tap that leaves it may find the same fault. That is one dialog. */
export const warn = (content: string, title = '警告') =>
  popup.openFailure({ title, content, showCancel: false })

/** Says what is wrong with the name that has just been typed, and has another typed in its place. */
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
