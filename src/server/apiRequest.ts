// The promise client: the request layer under the tables of `areas/`.
import { appEnv, isInBackground, push, showToast } from '@/shell'
import { RequestFailure } from './failure'
import type { Outcome } from './outcome'
import { ports } from './ports'
import type { Arrival } from './arrival'
import type { ResponseEnvelope } from './types'
import { sendRequest, toUploadForm, type Upload } from './sendRequest'

/** What the caller of a binding may decide. */
export interface CallerOptions {
  /** Shows the mask. */
  loading?: boolean
  /** Shows the server's `msg` as a toast on success. */
  restoast?: boolean
  /** The caller shows a failure itself. */
  noErrTip?: boolean
  /** Leaves the mask up after a success. */
  nohideLoading?: boolean
  /** Called when no answer came. */
  errorFn?: () => void
  completeFn?: () => void
}

interface ApiRequestOptions extends CallerOptions, Partial<Arrival> {
  url: string
  method?: string
  data?: unknown
  header?: Record<string, string>
  /** Goes to `APP_OTHER`, whatever the path. */
  otherBase?: boolean
  full_url?: boolean
  /** `data` is an `Upload`. */
  isFile?: boolean
  /** The request adds or changes something, and the page waits for its answer. */
  isWrite?: boolean
}

function addressOf({ url, otherBase, full_url }: ApiRequestOptions): string {
  if (full_url) return url
  if (otherBase) return appEnv().APP_OTHER + url
  const bases: Partial<Record<string, string>> = appEnv()
  return (bases[`APP_${url.split('/')[1]?.toUpperCase() ?? ''}`] || appEnv().APP_API) + url
}

function conclude(
  outcome: Outcome,
  { restoast, noErrTip, errorFn, isWrite }: ApiRequestOptions,
  inBackground: boolean,
): ResponseEnvelope {
  const isShown = !noErrTip && (isWrite || !inBackground)
  switch (outcome.kind) {
    case 'success':
      if (restoast) showToast(outcome.envelope.msg, { icon: 'success' })
      return outcome.envelope
    case 'refused': {
      const failure = new RequestFailure(outcome.envelope, !noErrTip)
      if (isShown) ports.showFailure({ content: failure.message })
      throw failure
    }
    case 'lost': {
      // Nobody waits for an answer in the background, so its loss is not shown by the caller either.
      const failure = new RequestFailure(outcome, !noErrTip || inBackground)
      if (isShown) ports.showFailure({ title: '错误', content: failure.message, showCancel: true })
      errorFn?.()
      throw failure
    }
    case 'unbound':
      push('pages/login/register', {}, { three: outcome.three })
      break
    case 'stale':
      break
  }
  throw new RequestFailure({}, true)
}

/** Gives the envelope of a success. Everything else rejects with a `RequestFailure`, already shown unless `noErrTip`. */
export async function apiRequest<Data = unknown>(
  options: ApiRequestOptions,
): Promise<ResponseEnvelope<Data>> {
  const { token = ports.getSession().token, ...header } = options.header ?? {}
  const inBackground = isInBackground()
  const outcome = await sendRequest({
    url: addressOf(options),
    path: options.url,
    method: options.method ?? 'POST',
    data: options.isFile ? toUploadForm(options.data as Upload) : options.data,
    token,
    header,
    isWrite: options.isWrite,
    hasArrived: options.hasArrived,
    noteSent: options.noteSent,
    maskTitle: options.loading ? '' : undefined,
    keepsMask: options.nohideLoading,
    inBackground,
  })
  try {
    return conclude(outcome, options, inBackground) as ResponseEnvelope<Data>
  } finally {
    options.completeFn?.()
  }
}
