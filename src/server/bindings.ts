// Each function here turns one row of an area's table into the function that pages call.
// A row is typed `<Data, Answer>` when it gets its first caller; until then both are `unknown`.
// The annotations let the bundler leave an area out of every file that does not use it.
import { apiRequest, type CallerOptions } from './apiRequest'
import { ports } from './ports'
import { requestFn, type RequestFnOptions } from './requestFn'

type Option = 'otherBase' | 'loading' | 'restoast' | 'noErrTip'
type DirectOption = 'typeRequest' | 'showLoading' | 'successTip' | 'isFile'

type Args<Data, Rest extends unknown[] = []> = undefined extends Data
  ? [data?: Data, ...Rest]
  : [data: Data, ...Rest]

const switchedOn = (options: string[]) => Object.fromEntries(options.map((option) => [option, true]))

function send<Answer>(method: string, url: string, options: Option[], data: unknown, own?: CallerOptions) {
  return apiRequest<Answer>({ ...switchedOn(options), ...own, method, url, data })
}

/* @__NO_SIDE_EFFECTS__ */
export function get<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data]: Args<Data>) => send<Answer>('GET', url, options, data)
}

/* @__NO_SIDE_EFFECTS__ */
export function post<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data]: Args<Data>) => send<Answer>('POST', url, options, data)
}

/* @__NO_SIDE_EFFECTS__ */
export function getWithOptions<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data, own]: Args<Data, [options?: CallerOptions]>) =>
    send<Answer>('GET', url, options, data, own)
}

/* @__NO_SIDE_EFFECTS__ */
export function postWithOptions<Data = unknown, Answer = unknown>(url: string, ...options: Option[]) {
  return (...[data, own]: Args<Data, [options?: CallerOptions]>) =>
    send<Answer>('POST', url, options, data, own)
}

/* @__NO_SIDE_EFFECTS__ */
export function getWithoutData<Answer = unknown>(url: string, ...options: Option[]) {
  return () => send<Answer>('GET', url, options, undefined)
}

/** A row for the callback layer. It sends the session's token. */
/* @__NO_SIDE_EFFECTS__ */
export function direct<Data, Answer = unknown>(
  type: 'GET' | 'POST',
  url: string,
  ...options: DirectOption[]
) {
  type Own = Omit<RequestFnOptions<Answer>, 'url' | 'type' | 'data'>
  return (...[data, own]: Args<Data, [options?: Own]>) =>
    requestFn<Answer>({ token: ports.getSession().token, ...switchedOn(options), ...own, type, url, data })
}
