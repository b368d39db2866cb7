import { shallowRef } from 'vue'

interface ToastOptions {
  icon?: 'success' | 'error'
  duration?: number
}

/** How long a page stays after a success, so that its toast is read there. */
export const LEAVE_DELAY = 1000

export const toast = shallowRef<ToastOptions & { title: string }>()

let timer: ReturnType<typeof setTimeout> | undefined

/** Shows a short text in place of the last one. It stays even if the page that showed it closes. */
export function showToast(title: string, options: ToastOptions = {}): void {
  clearTimeout(timer)
  toast.value = { ...options, title }
  timer = setTimeout(hideToast, options.duration ?? 1500)
}

/** Says what is missing, or why nothing was sent. A save can end with it: `return refuse('请填写标题!')`. */
export function refuse(text: string): undefined {
  // A long text, such as that on the kinds of files, takes longer to read.
  showToast(text, { duration: Math.max(2000, text.length * 120) })
}

export function hideToast(): void {
  toast.value = undefined
}
