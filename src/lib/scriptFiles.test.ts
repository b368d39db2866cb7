import { expect, test, vi } from 'vitest'

/** Each call is a start of the app, in a Chromium of this version. */
async function startIn(version: number) {
  vi.resetModules()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Chrome/${version}.0.0.0 Mobile Safari/537.36`)
  const network = vi.spyOn(globalThis, 'fetch').mockImplementation(() => Promise.resolve(new Response('1')))
  const { fetchScripts } = await import('./scriptFiles')
  return { network, open: (...files: string[]) => fetchScripts(files, 'http://localhost/assets/index.js') }
}

test('a file that was lost is fetched anew with the next try, and what has come is not', async () => {
  const { network, open } = await startIn(143)
  network.mockImplementationOnce(() => Promise.reject(new TypeError('Failed to fetch')))
  await expect(open('./lost.js', './kept.js')).rejects.toThrow('Failed to fetch')
  await open('./lost.js', './kept.js')
  expect(network.mock.calls.map(([url]) => url)).toEqual([
    'http://localhost/assets/lost.js',
    'http://localhost/assets/kept.js',
    'http://localhost/assets/lost.js',
  ])
})

test('a browser that fetches lost scripts again gets no help', async () => {
  const { network, open } = await startIn(144)
  await open('./page.js')
  expect(network).not.toHaveBeenCalled()
})
