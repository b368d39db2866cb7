import { expect, test, vi } from 'vitest'
import { fetchScripts } from './scriptFiles'
import { MINUTE } from './time'
import { delay } from './timers'

test('a file on whose connection nothing comes any more fails, and is then fetched anew', async () => {
  vi.useFakeTimers()
  const fetching = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('1'))
  fetching.mockImplementationOnce(
    (_, { signal } = {}) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(new Error('stall')))),
  )
  const fetchFile = () => fetchScripts(['./a.js'], 'http://localhost/assets/index.js')
  const failure = expect(fetchFile()).rejects.toThrow('stall')
  await vi.advanceTimersByTimeAsync(MINUTE)
  await failure
  await fetchFile()
  expect(fetching).toHaveBeenCalledTimes(2)
})

test('a file that waits behind another one is not given up while that one still comes', async () => {
  vi.useFakeTimers()
  const answer = async (url: string, signal?: AbortSignal | null) => {
    if (url.endsWith('last.js')) await delay(2 * MINUTE)
    signal?.throwIfAborted()
    let chunks = 0
    const pull = (stream: ReadableStreamDefaultController) =>
      delay(MINUTE / 3).then(() => (++chunks < 8 ? stream.enqueue(new Uint8Array(1)) : stream.close()))
    return new Response(new ReadableStream({ pull }))
  }
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, { signal } = {}) => answer(url as string, signal))
  const files = expect(fetchScripts(['./first.js', './last.js'], 'http://localhost/assets/index.js')).resolves
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  await files.toBeUndefined()
})

test('where no browser may keep a file, the next one is left to the import', async () => {
  const headers = { 'Cache-Control': 'no-cache, no-store' }
  const fetching = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('1', { headers }))
  for (const file of ['./once.js', './never.js'])
    await fetchScripts([file], 'http://localhost/assets/index.js')
  expect(fetching).toHaveBeenCalledTimes(1)
})
