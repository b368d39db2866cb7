import { beforeEach, expect, test, vi } from 'vitest'
import { DAY, HOUR, MINUTE } from './time'
import { debounce, setLongTimeout, throttle } from './timers'

beforeEach(() => void vi.useFakeTimers())

test('a long timeout outlasts 24.8 days, fires once, and can be cancelled on the way', () => {
  const [kept, cancelled] = [vi.fn(), vi.fn()]
  setLongTimeout(kept, 30 * DAY)
  const cancel = setLongTimeout(cancelled, 30 * DAY)
  vi.advanceTimersByTime(30 * DAY - 1)
  cancel()
  expect(kept).not.toHaveBeenCalled()
  vi.advanceTimersByTime(DAY)
  expect(kept).toHaveBeenCalledOnce()
  expect(cancelled).not.toHaveBeenCalled()
})

test('a long timeout catches up when the phone has slept through it', () => {
  const run = vi.fn()
  setLongTimeout(run, HOUR)
  vi.setSystemTime(Date.now() + HOUR)
  vi.advanceTimersByTime(MINUTE)
  expect(run).toHaveBeenCalledOnce()
})

test('one debounced function does not swallow another', () => {
  const run = vi.fn()
  const [search, save] = [debounce(run, 500), debounce(run, 500)]
  search('钢')
  search('钢筋')
  save('form')
  vi.advanceTimersByTime(500)
  expect(run.mock.calls).toEqual([['钢筋'], ['form']])
})

test('a throttled function runs at once, then once a period', () => {
  const run = vi.fn()
  const throttled = throttle(run, 100)
  for (const step of [1, 2, 3]) {
    throttled(step)
    vi.advanceTimersByTime(50)
  }
  expect(run.mock.calls).toEqual([[1], [3]])
})
