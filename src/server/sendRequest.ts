// The core under both request layers: the token, the mask, the envelope, and what an answer means for the session.
import { isObject, parseJson, SECOND } from '@/lib'
import {
  appEnv,
  CONNECTION_TEXT,
  hideLoading,
  holdMask,
  inBackground,
  keepPageOpen,
  keptMaskTitle,
  noteOutdated,
  PATIENCE,
  sendHttp,
  type HttpResult,
} from '@/shell'
import { findAnswer, firstWithin, type Arrival } from './arrival'
import { fitAnswer } from './fitAnswer'
import { ports } from './ports'
import type { ResponseEnvelope, UnboundAccount } from './types'

export const SUCCESS = 1
const TOKEN_REFUSED = 2001
const ACCOUNT_UNBOUND = 2002

interface ServerRequest extends Partial<Arrival> {
  url: string
  /** As the row names it, without the server's address. */
  path: string
  method: string
  data: unknown
  /** Without one, the request has nothing to do with the session. */
  token: string | undefined
  header?: Record<string, string>
  timeout?: number
  /** The request adds or changes something, and the page waits for its answer. */
  isWrite: boolean | undefined
  /** Shows the mask, with this title. */
  maskTitle: string | undefined
  /** Leaves the mask up after a success, for the request that follows. */
  keepsMask: boolean | undefined
  /** Nobody waits for the answer. */
  inBackground: boolean
}

export type Outcome =
  | { kind: 'success'; envelope: ResponseEnvelope }
  | { kind: 'refused'; envelope: ResponseEnvelope }
  /** No answer came. An empty `errMsg` stands for an answer that cannot be read. */
  | { kind: 'lost'; errMsg: string }
  | { kind: 'unbound'; three: UnboundAccount }
  /** The session that asked has ended, or is about to. */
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

/** Gives nothing when no answer came, or one that cannot be read. */
export function readEnvelope({ text = '' }: HttpResult, path: string): ResponseEnvelope | undefined {
  const body = parseJson(text)
  if (!isObject(body) || !('code' in body)) return undefined
  const msg = typeof body.msg === 'string' ? body.msg : ''
  return { ...body, msg, data: fitAnswer(path, body.data) } as ResponseEnvelope
}

/** Gives nothing if the answer is lost. */
function outcomeOf(envelope: ResponseEnvelope | undefined): Outcome | undefined {
  if (!envelope) return undefined
  if (envelope.code === SUCCESS) return { kind: 'success', envelope }
  if (envelope.code === ACCOUNT_UNBOUND) return { kind: 'unbound', three: envelope.data as UnboundAccount }
  return { kind: 'refused', envelope }
}

async function askWhether(hasArrived: NonNullable<Arrival['hasArrived']>): Promise<Outcome | undefined> {
  const data = await inBackground(hasArrived).catch(() => undefined)
  return data ? { kind: 'success', envelope: { code: SUCCESS, msg: '提交成功', data } } : undefined
}

/** Sends a request with the token that it names, and finds out what has become of it. */
async function deliver(request: ServerRequest, isSessionOver: () => boolean): Promise<Outcome> {
  const { url, path, method, data, timeout, token = '', isWrite, hasArrived } = request
  const header = isOwnServer(url) ? { ...request.header, token } : request.header
  const send = () => sendHttp({ url, method, data, timeout, isWrite, header })
  const read = (result: HttpResult) => outcomeOf(readEnvelope(result, path))

  // Without a network, nothing leaves the phone.
  const mayArrive = isWrite && navigator.onLine
  if (mayArrive) request.noteSent?.()
  const sending = send()
  const answer = sending.then(read)
  // If no answer comes, `findAnswer` asks for the first time before this moment, and for the second time after it.
  const latest = Date.now() + PATIENCE + SECOND

  async function sendAgain(): Promise<Outcome | undefined> {
    const outcome = read(await send())
    if (outcome?.kind !== 'refused' || outcome.envelope.code === TOKEN_REFUSED) return outcome
    // Perhaps only because the first try has worked. A slow server may still say so. Otherwise the user reads both.
    const errMsg = `${CONNECTION_TEXT.perhapsDone}。${outcome.envelope.msg}`
    return (await firstWithin(10 * SECOND, answer)) ?? { kind: 'lost', errMsg }
  }

  function askAgain() {
    if (isSessionOver()) return undefined
    if (hasArrived) return askWhether(hasArrived)
    // If no answer comes for 20 seconds, the change goes out only once more: a slow server would take each. After the phone has
    // slept, it does not go out again, since others may have changed the same.
    return Date.now() < latest ? sendAgain() : undefined
  }

  const outcome = await (mayArrive ? findAnswer(answer, askAgain) : answer)
  if (isSessionOver()) return { kind: 'stale' }
  if (outcome) return outcome
  return { kind: 'lost', errMsg: mayArrive ? CONNECTION_TEXT.perhapsDone : ((await sending).errMsg ?? '') }
}

/** A token may be renewed while a request is under way. If the server refused the old token, the request is sent again. */
async function exchange(request: ServerRequest): Promise<Outcome> {
  const { token, restarts } = ports.getSession()
  const isSessionOver = () => ports.getSession().restarts !== restarts
  const followsSession = request.token === token && isOwnServer(request.url)

  const companyCheck = followsSession && request.isWrite && ports.runningCompanyCheck()
  if (companyCheck && !(await companyCheck)) return { kind: 'lost', errMsg: CONNECTION_TEXT.lost }
  if (isSessionOver()) return { kind: 'stale' }

  const outcome = await deliver(request, isSessionOver)
  const isRefused = outcome.kind === 'refused' && outcome.envelope.code === TOKEN_REFUSED
  if (!isRefused || !followsSession) return outcome

  const hasNewer = await ports.takeRefusal(token)
  if (!hasNewer || isSessionOver()) return { kind: 'stale' }
  return exchange({ ...request, token: ports.getSession().token })
}

/** Gives the function that ends the request's part in the mask. */
function takeMask({ maskTitle: ownTitle, keepsMask, isWrite }: ServerRequest): (outcome: Outcome) => void {
  // This request takes over a mask that the last one left up.
  const maskTitle = ownTitle ?? keptMaskTitle()
  const mask = maskTitle === undefined ? undefined : holdMask(maskTitle, { isReading: !isWrite })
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
  const { isWrite } = request
  const leaveMask = request.inBackground ? undefined : takeMask(request)
  const send = () => exchange(request)
  const outcome = await (isWrite ? keepPageOpen(send, { isSending: true }) : send())
  leaveMask?.(outcome)
  if (outcome.kind === 'refused') ports.checkCompany()
  // The write may have arrived, or others may have changed the record, so that the server refused it.
  if (isWrite && (outcome.kind === 'lost' || outcome.kind === 'refused')) noteOutdated()
  return outcome
}
