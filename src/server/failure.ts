import type { ResponseEnvelope } from './types'

/** Why a request did not succeed: a refusal has the envelope's fields, a lost request has `errMsg`. */
export class RequestFailure extends Error {
  override readonly name = 'RequestFailure'
  readonly code?: number
  readonly msg?: string
  readonly data?: unknown
  readonly errMsg?: string
  /** The user has been told, or the app has moved on. The failure must not be shown or logged again. */
  readonly isHandled: boolean

  constructor(cause: Partial<ResponseEnvelope> & { errMsg?: string }, isHandled: boolean) {
    super(cause.msg || cause.errMsg || '请求响应错误！')
    this.code = cause.code
    this.msg = cause.msg
    this.data = cause.data
    this.errMsg = cause.errMsg
    this.isHandled = isHandled
  }

  /** For a caller that has shown the failure and throws it on. */
  asHandled(): RequestFailure {
    return new RequestFailure(this, true)
  }
}

/** A failure of a `noErrTip` request, which its caller has to show. */
export function isUnshownFailure(error: unknown): error is RequestFailure {
  return error instanceof RequestFailure && !error.isHandled
}

/** The server has refused the request, so nothing has changed. A lost request, however, may have arrived. */
export function isRefusal(error: unknown): error is RequestFailure {
  return error instanceof RequestFailure && error.code !== undefined
}

/** No answer came, or one that cannot be read. */
export function isLost(error: unknown): error is RequestFailure {
  return error instanceof RequestFailure && error.errMsg !== undefined
}

/** The user has no right to what was asked for, so a retry is useless. The servers have no code for that. */
export function isRightMissing(error: unknown): boolean {
  return isRefusal(error) && error.message.includes('权限')
}

export function isHandledFailure(error: unknown): boolean {
  return error instanceof RequestFailure && error.isHandled
}

/** Logs an error, unless a request layer has dealt with it. */
export function reportUnhandled(error: unknown): void {
  if (!isHandledFailure(error)) reportError(error)
}
