import { debounce, isObject, MINUTE, SECOND } from '@/lib'

/** For requests, sockets, uploads and downloads that name no time-out of their own. */
export const NETWORK_TIMEOUT = MINUTE

/** How many bytes a ms go out on a slow line. The time-out of a large request, such as the photo of an ID card, waits for them. */
const SLOW_PACE = 10

/** After this time, the answer to a save counts as late: the app asks for it, and tells the user that the server is slow. */
export const PATIENCE = 20 * SECOND

export const CONNECTION_TEXT = {
  lost: '网络连接失败，请检查网络后重试',
  timeout: '网络请求超时，请稍后重试',
  /** For a save whose answer was lost. */
  perhapsDone: '网络连接失败，但可能已提交成功，请核对后再重试',
  /** For a save whose answer is still awaited. */
  late: '服务器响应较慢，可继续等待，或返回查看是否已提交成功',
}

interface HttpRequest {
  url: string
  method: string
  header?: Record<string, string>
  /** The query of a GET, else the body: `FormData` goes as it is, anything else as JSON. */
  data?: unknown
  timeout?: number
  /** The browser itself must not send it twice. */
  isWrite?: boolean
}

/** The body of the answer, whatever its status, or the reason why no answer came. */
export type HttpResult = { text: string; errMsg?: undefined } | { text?: undefined; errMsg: string }

function withQuery(url: string, data: unknown): string {
  const pairs = Object.entries(isObject(data) ? data : {})
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => [
      key,
      typeof value === 'string' ? value : value === null ? '' : JSON.stringify(value),
    ])
  if (pairs.length === 0) return url
  return `${url}${url.includes('?') ? '&' : '?'}${new URLSearchParams(pairs).toString()}`
}

/** Sends one request. It always ends and never rejects. */
export async function sendHttp(request: HttpRequest): Promise<HttpResult> {
  const { url, header, data, timeout = NETWORK_TIMEOUT, isWrite } = request
  const method = request.method.toUpperCase()
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    const headers = new Headers(header)
    let body: BodyInit | undefined
    if (data instanceof FormData) {
      body = data
    } else if (method !== 'GET') {
      body = JSON.stringify(data ?? {})
      headers.set('Content-Type', 'application/json')
    }
    const sendingTime = typeof body === 'string' ? body.length / SLOW_PACE : 0
    timer = setTimeout(() => abort.abort(), Math.max(timeout, sendingTime))
    const response = await fetch(method === 'GET' ? withQuery(url, data) : url, {
      method,
      headers,
      body,
      signal: abort.signal,
      // The same address answers differently for each token, so no answer may come from the cache.
      cache: 'no-store',
      // Chromium sends even a POST again by itself when a reused connection breaks. Requests without cookies, which no
      // server of ours reads, have connections of their own. So a write at least never reuses that of a read.
      credentials: isWrite ? 'omit' : 'same-origin',
    })
    return { text: await response.text() }
  } catch {
    return { errMsg: abort.signal.aborted ? CONNECTION_TEXT.timeout : CONNECTION_TEXT.lost }
  } finally {
    clearTimeout(timer)
  }
}

type UploadResult = { statusCode: number; data: string; errMsg?: undefined } | { errMsg: string }

/**
 * Posts a form with a file. It always ends and never rejects. The time-out counts from the last byte that
 * went out, so that a large file may take its time on a slow network.
 */
export function sendForm(url: string, form: FormData, signal?: AbortSignal): Promise<UploadResult> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest()
    const abort = () => request.abort()
    const watchForStall = debounce(abort, NETWORK_TIMEOUT)
    let errMsg = CONNECTION_TEXT.lost

    request.upload.onprogress = () => watchForStall()
    request.onabort = () => (errMsg = CONNECTION_TEXT.timeout)
    request.onloadend = () => {
      watchForStall.cancel()
      signal?.removeEventListener('abort', abort)
      resolve(request.status ? { statusCode: request.status, data: request.responseText } : { errMsg })
    }
    signal?.addEventListener('abort', abort)
    request.open('POST', url)
    request.send(form)
    watchForStall()
  })
}
