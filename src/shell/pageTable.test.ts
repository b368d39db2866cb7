import { expect, test, vi } from 'vitest'
import { definePages, loadedPage, preloadPages } from './pageTable'

test('what a weak network has lost is fetched ahead later, though the phone was online all the time', async () => {
  vi.useFakeTimers()
  // Another test's input may have had a later time on its clock.
  window.dispatchEvent(new Event('input'))
  const component = {}
  const load = vi.fn().mockRejectedValueOnce(new TypeError()).mockResolvedValue({ default: component })
  definePages({ 'pages/weak': { settings: {}, load } })
  void preloadPages(['pages/weak'])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(loadedPage('pages/weak')).toBe(component)
})
