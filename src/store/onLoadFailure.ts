import { isUnshownFailure, type RequestFailure } from '@/server'
import { popup } from './popup'

/** For the `catch` of a page's own record, asked with `noErrTip`: shows why it is missing. "确认" calls `leave`. */
export function onLoadFailure(leave: (failure: RequestFailure) => void) {
  return (error: unknown): never => {
    if (!isUnshownFailure(error)) throw error
    void popup
      .openFailure({ title: '错误', content: error.message, showCancel: false })
      .then((button) => button === 'confirm' && leave(error))
    throw error.asHandled()
  }
}
