// Each function here turns one row of an area's table into the function that pages call. Its name says what the
// request does. The HTTP method does not: most reads are POST, too.
//   get, ask  The request reads, by GET or by POST. `ask` also tells what may come twice or get lost, such as a read mark.
//   change    The request changes, decides or deletes something. If its answer is lost, it goes out again by itself: a second
//             arrival does no harm, even if the server refuses it.
//   write     The request adds something or costs money, if only for some of its data. It must not go out twice, so its
//             function needs an `Arrival`, which tells how to find out whether the server has it. `useEditor`, `saveForm` and
//             `add` of `useAdding` hand one over.
// A row is typed `<Data, Answer>` when it gets its first caller; until then both are `unknown`.
// The `@__NO_SIDE_EFFECTS__` marks let the bundler leave an area out of every file that does not use it.
import { apiRequest, type CallerOptions } from './apiRequest'
import type { Arrival } from './arrival'
import { ports } from './ports'
import { requestFn, type RequestFnOptions } from './requestFn'
import type { ResponseEnvelope } from './types'

type Kind = 'get' | 'ask' | 'change' | 'write'
type Option = 'otherBase' | 'loading' | 'restoast' | 'noErrTip'
type CallbackOption = 'typeRequest' | 'showLoading' | 'successTip' | 'isFile' | 'isSlow'

type Args<Data, Options> = undefined extends Data ? [data?: Data, own?: Options] : [data: Data, own?: Options]

type Send<Data, Answer, Options> = (...args: Args<Data, Options>) => Promise<ResponseEnvelope<Answer>>
type Write<Data, Answer, Options> = (
  data: Data,
  own: Arrival<Answer> & Options,
) => Promise<ResponseEnvelope<Answer>>

const methodOf = (kind: Kind) => (kind === 'get' ? 'GET' : 'POST')
const isWriting = (kind: Kind) => kind === 'change' || kind === 'write'
const switchedOn = (options: string[]) => Object.fromEntries(options.map((option) => [option, true]))

const sender =
  <Answer>(kind: Kind, url: string, options: Option[]) =>
  (data?: unknown, own?: Partial<Arrival<Answer>> & CallerOptions) =>
    apiRequest<Answer>({
      ...switchedOn(options),
      ...own,
      method: methodOf(kind),
      isWrite: isWriting(kind),
      url,
      data,
    })

type Row = <Data = unknown, Answer = unknown>(
  url: string,
  ...options: Option[]
) => Send<Data, Answer, CallerOptions>

/* @__NO_SIDE_EFFECTS__ */
export const get: Row = (url, ...options) => sender('get', url, options)

/* @__NO_SIDE_EFFECTS__ */
export const ask: Row = (url, ...options) => sender('ask', url, options)

/* @__NO_SIDE_EFFECTS__ */
export const change: Row = (url, ...options) => sender('change', url, options)

/* @__NO_SIDE_EFFECTS__ */
export const write = <Data = unknown, Answer = unknown>(
  url: string,
  ...options: Option[]
): Write<Data, Answer, CallerOptions> => sender('write', url, options)

type OwnOptions<Answer> = Omit<RequestFnOptions<Answer>, 'url' | 'type' | 'isWrite' | 'data' | keyof Arrival>

/** Only the function of a `write` needs an `Arrival`. */
interface CallbackRow {
  <Data, Answer = unknown>(
    kind: 'write',
    url: string,
    ...options: CallbackOption[]
  ): Write<Data, Answer, OwnOptions<Answer>>
  <Data, Answer = unknown>(
    kind: Exclude<Kind, 'write'>,
    url: string,
    ...options: CallbackOption[]
  ): Send<Data, Answer, OwnOptions<Answer>>
}

const callbackSender =
  <Answer>(kind: Kind, url: string, options: CallbackOption[], getToken?: () => string) =>
  (data?: unknown, own?: Partial<Arrival<Answer>> & OwnOptions<Answer>) =>
    requestFn<Answer>({
      ...switchedOn(options),
      token: getToken?.(),
      ...own,
      type: methodOf(kind),
      isWrite: isWriting(kind),
      url,
      data,
    })

/** A row for the callback layer. It sends the session's token. */
/* @__NO_SIDE_EFFECTS__ */
export const callback: CallbackRow = (kind, url, ...options) =>
  callbackSender(kind, url, options, () => ports.getSession().token)

/** Like `callback`, for the pages that outsiders open by a link. It never sends a token, whoever is signed in. */
/* @__NO_SIDE_EFFECTS__ */
export const outside: CallbackRow = (kind, url, ...options) => callbackSender(kind, url, options)
