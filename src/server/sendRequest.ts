// The core under both request layers: the token, the mask, the envelope, and what an answer means for the session.
import { isObject, parseJson } from '@/lib'
import { appEnv, hideLoading, holdMask, keptMaskTitle, sendHttp, type HttpResult } from '@/shell'
import { ports } from './ports'
import type { ResponseEnvelope, UnboundAccount } from './types'

const SUCCESS = 1
const SESSION_ENDED = 2001
const ACCOUNT_UNBOUND = 2002

interface ServerRequest {
  url: string
  method: string
  data: unknown
  header: Record<string, string> & { token: string }
  timeout?: number
  /** Shows the mask, with this title. */
  maskTitle: string | undefined
  /** Leaves the mask up after a success, for the request that follows. */
  keepsMask: boolean | undefined
  ignoresMask?: boolean
}

export type Outcome =
  | { kind: 'success' | 'refused'; envelope: ResponseEnvelope }
  /** No answer, or with an empty `errMsg` one that cannot be read. */
  | { kind: 'lost'; errMsg: string }
  /** The session has been dropped already; the layer takes the user away. */
  | { kind: 'signedOut' }
  | { kind: 'unbound'; three: UnboundAccount }
  /** It answers somebody who is no longer signed in. */
  | { kind: 'stale' }

/** The data of a request with `isFile`. */
export interface Upload {
  filePath: Blob
  /** The name of the file's field. */
  name: string
  formData?: Record<string, string>
}

export function toUploadForm({ filePath, name, formData = {} }: Upload): FormData {
  const form = new FormData()
  for (const [key, value] of Object.entries(formData)) form.append(key, value)
  form.append(name, filePath)
  return form
}

function isOwnServer(url: string): boolean {
  const asFolder = (address: string) => {
    const { origin, pathname } = new URL(address, location.href)
    return origin + pathname.replace(/\/?$/, '/')
  }
  const { APP_ENV, ...bases } = appEnv()
  try {
    return Object.values(bases).some((base) => base && asFolder(url).startsWith(asFolder(base)))
  } catch {
    return false
  }
}

function readOutcome({ text, errMsg = '' }: HttpResult, sentToken: string): Outcome {
  const body = parseJson(text ?? '')
  if (!isObject(body) || !('code' in body)) return { kind: 'lost', errMsg }
  const envelope = { ...body, msg: typeof body.msg === 'string' ? body.msg : '' } as ResponseEnvelope
  if (envelope.code === SUCCESS) return { kind: 'success', envelope }
  if (envelope.code === ACCOUNT_UNBOUND) return { kind: 'unbound', three: envelope.data as UnboundAccount }
  // A token that has been renewed meanwhile says nothing about the present one.
  if (envelope.code === SESSION_ENDED && sentToken === ports.getSession().token) return { kind: 'signedOut' }
  return { kind: 'refused', envelope }
}

/** Gives the function that ends the request's part in the mask. */
function takeMask({ maskTitle: ownTitle, keepsMask }: ServerRequest): (outcome: Outcome) => void {
  // A mask that the last request left up becomes this one's.
  const maskTitle = ownTitle ?? keptMaskTitle()
  const mask = maskTitle === undefined ? undefined : holdMask(maskTitle)
  hideLoading()
  return ({ kind }) => {
    if (keepsMask && kind === 'success') {
      mask?.keep()
    } else {
      mask?.release()
      hideLoading()
    }
  }
}

export async function sendRequest(request: ServerRequest): Promise<Outcome> {
  const { url, method, data, timeout } = request
  const { token, ...otherHeaders } = request.header
  const isOwn = isOwnServer(url)
  const sessionId = ports.getSession().id
  const leaveMask = request.ignoresMask ? undefined : takeMask(request)

  const result = await sendHttp({ url, method, data, timeout, header: isOwn ? request.header : otherHeaders })
  const isStale = sessionId !== ports.getSession().id
  const outcome: Outcome = isStale ? { kind: 'stale' } : readOutcome(result, isOwn ? token : '')

  leaveMask?.(outcome)
  if (outcome.kind === 'signedOut') ports.endSession()
  return outcome
}
