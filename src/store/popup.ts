// The app's only dialog. It is a page of its own, so it runs the `onHide` and `onShow` hooks of the page below.
import { isObject } from '@/lib'
import { openForResult } from '@/shell'

interface PopupOptions {
  title?: string
  /** Plain text, or a failure, whose message is shown. */
  content?: string | object
  confirmText?: string
  /** Only false, 0 and the empty text hide the cancel button. */
  showCancel?: boolean | 0 | ''
  cancelText?: string
  /** A tap on the mask closes the dialog, without a callback. */
  maskClick?: boolean
  /** Runs the callback while the dialog still shows. Otherwise it runs after the page below has shown again. */
  before?: boolean
  /** Closes the dialog, without a callback, once there is nothing left to ask about. */
  signal?: AbortSignal
  confirm?: () => unknown
  cancel?: () => unknown
}

export type PopupButton = 'confirm' | 'cancel'

/** What the dialog page gets. */
export interface Popup extends Omit<PopupOptions, 'content' | 'showCancel'> {
  content: string
  confirmText: string
  /** Absent when there is no cancel button. */
  cancelText?: string
}

function messageIn(content: PopupOptions['content'] = ''): string {
  if (typeof content === 'string') return content
  if (content instanceof Error) return content.message
  const text = isObject(content) && (content.msg || content.errMsg)
  return typeof text === 'string' ? text : ''
}

async function show({ showCancel, ...options }: PopupOptions): Promise<PopupButton | undefined> {
  const button = await openForResult('components/kw-vendor/vesko-popup/vesko-popup', undefined, {
    ...options,
    content: messageIn(options.content),
    confirmText: options.confirmText || '确认',
    cancelText: (showCancel ?? true) ? options.cancelText || '取消' : undefined,
  })
  if (button && !options.before) await options[button]?.()
  return button
}

/** Asks before something that cannot be taken back. Back and "取消" both mean no. */
export async function isSure(content: string, options: Omit<PopupOptions, 'content'> = {}): Promise<boolean> {
  return (await show({ title: '提示', ...options, content })) === 'confirm'
}

/** Tells the user something that they have to confirm. */
export function tell(content: string, options: Pick<PopupOptions, 'title' | 'confirmText'> = {}): void {
  void show({ title: '提示', ...options, content, showCancel: false })
}

const shownFailures = new Map<string, Promise<PopupButton | undefined>>()

export const popup = {
  /** The answer comes through `confirm` or `cancel`. Back closes the dialog without either. */
  open(options: PopupOptions): void {
    void show(options)
  },

  /** Gives the tapped button, or nothing if the dialog was closed without one. */
  ask: show,

  /** Without a network several requests fail at once, and one dialog is enough. */
  openFailure(options: Pick<PopupOptions, 'title' | 'showCancel'> & { content: string }) {
    const key = JSON.stringify([options.title, options.content])
    const dialog = { showCancel: false, ...options }
    const closing = shownFailures.get(key) ?? show(dialog).finally(() => shownFailures.delete(key))
    shownFailures.set(key, closing)
    return closing
  },

  /** For a question that follows from a failure: the user reads the failure first. */
  whenFailuresRead: () => Promise.all(shownFailures.values()),
}
