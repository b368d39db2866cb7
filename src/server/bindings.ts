// Each function here turns one row of an area's table into the function that pages call. Its name says what the
// request does. The HTTP method does not: most reads are POST, too.
//   get, ask  The request reads, by GET or by POST. `ask` also tells what may come twice or get lost, such as a read mark.
//   change    The request changes, decides or deletes something. If no answer comes, it goes out again by itself: a second
//             arrival does no harm.
//   write     The request adds something, costs money or uses up a code. It goes out only once.
// Whatever is new goes through `add` of `useAdding`, also by a `change` that stores both new and old records. If no answer
// comes, the `arrival` that it hands over asks the server whether the new one is there, and nothing goes out again.
// A row is typed `<Data, Answer>` when it gets its first caller; until then both are `unknown`.
// The `@__NO_SIDE_EFFECTS__` marks let the bundler leave an area out of every file that does not use it.
import { NETWORK_TIMEOUT } from '@/shell'
import { apiRequest, type CallerOptions } from './apiRequest'
import type { Arrival } from './arrival'
import { ports } from './ports'
import { requestFn, type RequestFnOptions } from './requestFn'
import type { ResponseEnvelope } from './types'

type Kind = 'get' | 'ask' | 'change' | 'write'
type Option = 'otherBase' | 'loading' | 'restoast' | 'noErrTip'
type CallbackOption = 'typeRequest' | 'showLoading' | 'successTip' | 'isFile'

type Args<Data, Options> = undefined extends Data ? [data?: Data, own?: Options] : [data: Data, own?: Options]

type Send<Data, Answer> = (
  ...args: Args<Data, CallerOptions & Partial<Arrival<Answer>>>
) => Promise<ResponseEnvelope<Answer>>

const methodOf = (kind: Kind) => (kind === 'get' ? 'GET' : 'POST')
const traitsOf = (kind: Kind) => ({
  isWrite: kind === 'change' || kind === 'write',
  isRepeatable: kind === 'change',
})
const switchedOn = (options: string[]) => Object.fromEntries(options.map((option) => [option, true]))

const sender =
  <Data, Answer>(kind: Kind, url: string, options: Option[]): Send<Data, Answer> =>
  (...[data, own]) =>
    apiRequest<Answer>({
      ...switchedOn(options),
      ...own,
      ...traitsOf(kind),
      method: methodOf(kind),
      url,
      data,
    })

/* @__NO_SIDE_EFFECTS__ */
export function get<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return sender<Data, Answer>('get', url, options)
}

/* @__NO_SIDE_EFFECTS__ */
export function ask<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return sender<Data, Answer>('ask', url, options)
}

/* @__NO_SIDE_EFFECTS__ */
export function change<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return sender<Data, Answer>('change', url, options)
}

/* @__NO_SIDE_EFFECTS__ */
export function write<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return sender<Data, Answer>('write', url, options)
}

type OwnOptions<Answer> = Omit<RequestFnOptions<Answer>, 'url' | 'type' | 'isWrite' | 'isRepeatable' | 'data'>

function sendInCallbackLayer<Answer>(
  kind: Kind,
  url: string,
  options: CallbackOption[],
  data: unknown,
  own?: OwnOptions<Answer>,
) {
  return requestFn<Answer>({
    ...switchedOn(options),
    ...own,
    ...traitsOf(kind),
    type: methodOf(kind),
    url,
    data,
  })
}

/** A row for the callback layer. It sends the session's token. */
/* @__NO_SIDE_EFFECTS__ */
export function callback<Data, Answer = unknown>(kind: Kind, url: string, ...options: CallbackOption[]) {
  return (...[data, own]: Args<Data, OwnOptions<Answer>>) =>
    sendInCallbackLayer<Answer>(kind, url, options, data, { token: ports.getSession().token, ...own })
}

/**
 * Like `callback`, for the pages that outsiders open by a link. It never sends a token, whoever is signed in.
 * Such a page has no way back, so its reads give up early, and the user may try again.
 */
/* @__NO_SIDE_EFFECTS__ */
export function outside<Data, Answer = unknown>(kind: Kind, url: string, ...options: CallbackOption[]) {
  const timeout = traitsOf(kind).isWrite ? undefined : NETWORK_TIMEOUT
  return (...[data, own]: Args<Data, OwnOptions<Answer>>) =>
    sendInCallbackLayer<Answer>(kind, url, options, data, { timeout, ...own })
}
