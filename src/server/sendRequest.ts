// The core under both request layers: the token, the mask, and what an answer means for the session.
import {
  appEnv,
  CONNECTION_TEXT,
  followReturns,
  hideLoading,
  holdMask,
  keepPageOpen,
  keptMaskTitle,
  noteOutdated,
  sendHttp,
  type HttpResult,
} from '@/shell'
import { sendWrite, type Arrival } from './arrival'
import { outcomeOf, TOKEN_REFUSED, type Outcome } from './outcome'
import { ports } from './ports'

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

/**
 * For what may go out twice. A phone that is locked loses what is under way, and tells the app late or never. So this sends it
 * again once the app is back, and the first answer counts.
 */
function sendAlsoOnReturn(send: () => Promise<HttpResult>): Promise<HttpResult> {
  return new Promise((resolve) => {
    let running = 0
    const end = followReturns((isCutOff) => (running === 0 || isCutOff) && run())
    async function run() {
      running++
      const result = await send()
      running--
      if (result.errMsg !== undefined && (running > 0 || document.hidden)) return
      end()
      resolve(result)
    }
    void run()
  })
}

/** Sends a request with the token that it names. */
async function deliver(request: ServerRequest, isSessionOver: () => boolean): Promise<Outcome> {
  const { url, path, method, data, timeout, token = '', isWrite } = request
  const header = isOwnServer(url) ? { ...request.header, token } : request.header
  const send = () => sendHttp({ url, method, data, timeout, isWrite, header })
  // Without a network, nothing leaves the phone.
  const mayArrive = isWrite && navigator.onLine
  if (mayArrive) return sendWrite(async () => outcomeOf(await send(), path), request, isSessionOver)
  // Without a token it may be a sign-in, and a second one would end the session of the first.
  const result = await (isWrite || !token ? send() : sendAlsoOnReturn(send))
  return outcomeOf(result, path) ?? { kind: 'lost', errMsg: result.errMsg ?? '' }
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
  if (isSessionOver()) return { kind: 'stale' }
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
  const outcome = await (isWrite && !request.inBackground ? keepPageOpen(send, { isSending: true }) : send())
  leaveMask?.(outcome)
  if (outcome.kind === 'refused') ports.checkCompany()
  // The write may have arrived, or others may have changed the record, so that the server refused it.
  if (isWrite && (outcome.kind === 'lost' || outcome.kind === 'refused')) noteOutdated()
  return outcome
}
