// The callback layer. Its base addresses and dialogs differ from the promise client's,
// and only its successes start the token's life anew.
import { MINUTE } from '@/lib'
import { appEnv, isInBackground, push, showToast } from '@/shell'
import type { Arrival } from './arrival'
import { RequestFailure, reportUnhandled } from './failure'
import type { Outcome } from './outcome'
import { ports } from './ports'
import type { ResponseEnvelope } from './types'
import { sendRequest, toUploadForm, type Upload } from './sendRequest'

export interface RequestFnOptions<Data = unknown> extends Partial<Arrival> {
  url: string
  /** The HTTP method; GET by default. */
  type?: string
  data?: unknown
  /** If absent, no token is sent, and the request has nothing to do with the session. */
  token?: string
  /** Sends an `/api` path to `APP_API` instead of `APP_OTHER`. */
  typeRequest?: boolean | 'flow'
  showLoading?: boolean
  successTip?: boolean
  /** The caller shows a refusal itself. A lost request is shown all the same. */
  noErrTip?: boolean
  nohideLoading?: boolean
  /** `data` is an `Upload`. */
  isFile?: boolean
  /** The server may need minutes for the answer, as for a large report. Use it only where nobody stands behind a mask. */
  isSlow?: boolean
  /** The request adds or changes something, and the page waits for its answer. */
  isWrite?: boolean
  successFn?: (envelope: ResponseEnvelope<Data>) => void
  /** Gets no envelope when no answer came. */
  errorFn?: (envelope?: ResponseEnvelope) => void
  completeFn?: () => void
}

/** For a slow answer, and for a picture on a slow network. */
const LONG_TIMEOUT = 10 * MINUTE

function addressOf({ url, typeRequest }: Pick<RequestFnOptions, 'url' | 'typeRequest'>): string {
  const { APP_API, APP_MS, APP_OTHER } = appEnv()
  if (url.startsWith('/ms/')) return APP_MS + url
  if (url.startsWith('/application/') || url.startsWith('/oss/')) return APP_API + url
  if (url.startsWith('/api/')) return (typeRequest ? APP_API : APP_OTHER) + url
  return url
}

/** A callback that throws must not keep the layer from its own work. */
function callBack(callback: () => void): void {
  try {
    callback()
  } catch (error) {
    reportUnhandled(error)
  }
}

function conclude<Data>(
  outcome: Outcome,
  options: RequestFnOptions<Data>,
  inBackground: boolean,
): ResponseEnvelope<Data> {
  switch (outcome.kind) {
    case 'success': {
      const envelope = outcome.envelope as ResponseEnvelope<Data>
      callBack(() => options.successFn?.(envelope))
      if (options.successTip) showToast(envelope.msg, { icon: 'success' })
      if (options.token) ports.prolongSession()
      return envelope
    }
    case 'refused':
      callBack(() => options.errorFn?.(outcome.envelope))
      if (!options.noErrTip && !inBackground)
        ports.showFailure({ title: '错误', content: outcome.envelope.msg })
      throw new RequestFailure(outcome.envelope, !options.noErrTip)
    case 'lost':
      callBack(() => options.errorFn?.())
      if (!inBackground) ports.showFailure({ title: '错误', content: outcome.errMsg || '响应错误' })
      throw new RequestFailure(outcome, true)
    case 'unbound':
      push('pages/mine/settingPhone', {}, { three: outcome.three })
      break
    case 'stale':
      break
  }
  throw new RequestFailure({}, true)
}

/** Reports through its callbacks. The promise settles like that of `apiRequest`, and may be ignored. */
export function requestFn<Data = unknown>(options: RequestFnOptions<Data>): Promise<ResponseEnvelope<Data>> {
  const inBackground = isInBackground()
  const answer = sendRequest({
    url: addressOf(options),
    path: options.url,
    method: options.isFile ? 'POST' : (options.type ?? 'GET'),
    data: options.isFile ? toUploadForm(options.data as Upload) : options.data,
    token: options.token,
    timeout: options.isFile || options.isSlow ? LONG_TIMEOUT : undefined,
    isWrite: options.isWrite,
    hasArrived: options.hasArrived,
    noteSent: options.noteSent,
    maskTitle: options.showLoading ? '加载中' : undefined,
    keepsMask: options.nohideLoading,
    inBackground,
  }).then((outcome) => {
    try {
      return conclude(outcome, options, inBackground)
    } finally {
      callBack(() => options.completeFn?.())
    }
  })
  answer.catch(() => undefined)
  return answer
}
