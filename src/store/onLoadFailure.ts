import { isUnshownFailure, type RequestFailure } from '@/server'
import { popup } from './popup'

/** For the `catch` where a page fetches its record with `noErrTip`. Shows the failure, and "确认" then calls `leave`. */
export function onLoadFailure(leave: (failure: RequestFailure) => void) {
  return (error: unknown): never => {
    if (!isUnshownFailure(error)) throw error
    void popup
      .openFailure({ title: '错误', content: error.message })
      .then((button) => button === 'confirm' && leave(error))
    throw error.asHandled()
  }
}
