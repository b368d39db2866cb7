import { beforeEach, expect, test, vi } from 'vitest'
import { MINUTE } from './time'
import { delay } from './timers'

const DATE = { 'Last-Modified': 'Thu, 21 May 2026 00:00:00 GMT' }
const CACHE: Record<string, HeadersInit> = {
  'http://localhost/assets/kept.js': { ...DATE, 'Cache-Control': 'max-age=31536000' },
  'http://localhost/assets/stale.js': DATE,
}

/** Gives the mock that answers everything but a look into the browser's cache. */
function playNetwork(answer: typeof fetch) {
  const network = vi.fn(answer)
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, options) => {
    if (options?.cache !== 'only-if-cached') return network(url, options)
    const headers = CACHE[url as string]
    return headers ? Promise.resolve(new Response('1', { headers })) : Promise.reject(new TypeError())
  })
  return network
}

let fetchScripts: typeof import('./scriptFiles').fetchScripts
const fetchFiles = (...files: string[]) => fetchScripts(files, 'http://localhost/assets/index.js')

// Each test is a start of the app.
beforeEach(async () => {
  vi.resetModules()
  fetchScripts = (await import('./scriptFiles')).fetchScripts
})

test('a file on whose connection nothing comes any more fails, and is then fetched anew', async () => {
  vi.useFakeTimers()
  const network = playNetwork(() => Promise.resolve(new Response('1')))
  network.mockImplementationOnce(
    (_, { signal } = {}) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(new Error('stall')))),
  )
  const failure = expect(fetchFiles('./a.js')).rejects.toThrow('stall')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await failure
  await fetchFiles('./a.js')
  expect(network).toHaveBeenCalledTimes(2)
})

test('a file that waits behind another one is not given up while that one still comes', async () => {
  vi.useFakeTimers()
  playNetwork(async (url, { signal } = {}) => {
    if ((url as string).endsWith('last.js')) await delay(2 * MINUTE)
    signal?.throwIfAborted()
    let chunks = 0
    const pull = (stream: ReadableStreamDefaultController) =>
      delay(MINUTE / 3).then(() => (++chunks < 8 ? stream.enqueue(new Uint8Array(1)) : stream.close()))
    return new Response(new ReadableStream({ pull }))
  })
  const files = expect(fetchFiles('./first.js', './last.js')).resolves
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  await files.toBeUndefined()
})

test('a file in the cache for which the browser would ask the server again is fetched first', async () => {
  const network = playNetwork(() => Promise.resolve(new Response('1')))
  await fetchFiles('./stale.js')
  expect(network).toHaveBeenCalledTimes(1)
})

test('what is in the cache is left to the import', async () => {
  const network = playNetwork(() => Promise.resolve(new Response('1')))
  await fetchFiles('./kept.js', './part.js')
  expect(network).not.toHaveBeenCalled()
})

test.each<HeadersInit>([
  { 'Cache-Control': 'no-store' },
  { 'Cache-Control': 'no-cache' },
  { 'Cache-Control': 'public, max-age=0' },
  {},
])('no script is asked for twice where browsers ask for each anyway: %j', async (headers) => {
  const network = playNetwork(() => Promise.resolve(new Response('1', { headers })))
  for (const file of ['./once.js', './never.js']) await fetchFiles(file)
  expect(network).toHaveBeenCalledTimes(1)
})
