// Each function here turns one row of an area's table into the function that pages call. Its name says what the
// request does. The HTTP method does not: most reads are POST, too.
//   get, ask         The request reads, by GET or by POST.
//   write            The request sends what the user has entered or decided, and must arrive only once. The first Back
//                    waits for the answer. If that is lost, the caller's `hasArrived` asks whether the server has the data.
//   blindWrite       Like `write`, where nobody can find out what has arrived, or where a second arrival does no harm.
//   repeatableWrite  The request may arrive twice, or not at all, without harm.
// A row is typed `<Data, Answer>` when it gets its first caller; until then both are `unknown`.
// The `@__NO_SIDE_EFFECTS__` marks let the bundler leave an area out of every file that does not use it.
import { NETWORK_TIMEOUT } from '@/shell'
import { apiRequest, type CallerOptions } from './apiRequest'
import type { Arrival } from './arrival'
import { ports } from './ports'
import { requestFn, type RequestFnOptions } from './requestFn'
import type { ResponseEnvelope } from './types'

type Kind = 'get' | 'ask' | 'write' | 'blindWrite' | 'repeatableWrite'
type Option = 'otherBase' | 'loading' | 'restoast' | 'noErrTip'
type CallbackOption = 'typeRequest' | 'showLoading' | 'successTip' | 'isFile'

type Args<Data, Rest extends unknown[] = []> = undefined extends Data
  ? [data?: Data, ...Rest]
  : [data: Data, ...Rest]

type Write<Data, Answer, Options> = (
  data: Data,
  own: Arrival<Answer> & Options,
) => Promise<ResponseEnvelope<Answer>>

const methodOf = (kind: Kind) => (kind === 'get' ? 'GET' : 'POST')
const isWriting = (kind: Kind) => kind === 'write' || kind === 'blindWrite'
const switchedOn = (options: string[]) => Object.fromEntries(options.map((option) => [option, true]))

function send<Answer>(
  kind: Kind,
  url: string,
  options: Option[],
  data: unknown,
  own?: CallerOptions & Partial<Arrival>,
) {
  const [method, isWrite] = [methodOf(kind), isWriting(kind)]
  return apiRequest<Answer>({ ...switchedOn(options), ...own, method, isWrite, url, data })
}

/* @__NO_SIDE_EFFECTS__ */
export function get<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data, own]: Args<Data, [options?: CallerOptions]>) =>
    send<Answer>('get', url, options, data, own)
}

/* @__NO_SIDE_EFFECTS__ */
export function ask<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data, own]: Args<Data, [options?: CallerOptions & Partial<Arrival>]>) =>
    send<Answer>('ask', url, options, data, own)
}

/* @__NO_SIDE_EFFECTS__ */
export function write<Data = unknown, Answer = unknown>(
  url: string,
  ...options: Option[]
): Write<Data, Answer, CallerOptions> {
  return (data, own) => send<Answer>('write', url, options, data, own)
}

/* @__NO_SIDE_EFFECTS__ */
export function blindWrite<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data]: Args<Data>) => send<Answer>('blindWrite', url, options, data)
}

// Both are sent alike, but the name in a row has to tell whether the request writes.
export { ask as repeatableWrite }

type OwnOptions<Answer> = Omit<RequestFnOptions<Answer>, 'url' | 'type' | 'isWrite' | 'data'>

function sendInCallbackLayer<Answer>(
  kind: Kind,
  url: string,
  options: CallbackOption[],
  data: unknown,
  own?: OwnOptions<Answer>,
) {
  const type = methodOf(kind)
  const isWrite = isWriting(kind)
  return requestFn<Answer>({ ...switchedOn(options), ...own, type, isWrite, url, data })
}

/** A row for the callback layer. It sends the session's token. */
/* @__NO_SIDE_EFFECTS__ */
export function callback<Data, Answer = unknown>(
  kind: Exclude<Kind, 'write'>,
  url: string,
  ...options: CallbackOption[]
) {
  return (...[data, own]: Args<Data, [options?: OwnOptions<Answer>]>) =>
    sendInCallbackLayer<Answer>(kind, url, options, data, { token: ports.getSession().token, ...own })
}

/* @__NO_SIDE_EFFECTS__ */
export function callbackWrite<Data, Answer = unknown>(
  url: string,
  ...options: CallbackOption[]
): Write<Data, Answer, OwnOptions<Answer>> {
  return (data, own) =>
    sendInCallbackLayer<Answer>('write', url, options, data, { token: ports.getSession().token, ...own })
}

/**
 * Like `callback`, for the pages that outsiders open by a link. It never sends a token, whoever is signed in.
 * Such a page has no way back, so its reads give up early, and the user may try again.
 */
/* @__NO_SIDE_EFFECTS__ */
export function outside<Data, Answer = unknown>(
  kind: Exclude<Kind, 'write'>,
  url: string,
  ...options: CallbackOption[]
) {
  return (...[data, own]: Args<Data, [options?: OwnOptions<Answer>]>) =>
    sendInCallbackLayer<Answer>(kind, url, options, data, { timeout: NETWORK_TIMEOUT, ...own })
}

/* @__NO_SIDE_EFFECTS__ */
export function outsideWrite<Data, Answer = unknown>(
  url: string,
  ...options: CallbackOption[]
): Write<Data, Answer, OwnOptions<Answer>> {
  return (data, own) => sendInCallbackLayer<Answer>('write', url, options, data, own)
}
