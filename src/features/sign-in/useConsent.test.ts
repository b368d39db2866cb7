import { expect, test, vi } from 'vitest'
import { useConsent } from './useConsent'

test('an outside sign-in waits for the consent, runs once, and is forgotten when refused', async () => {
  const [login, outside] = [vi.fn(() => Promise.resolve()), vi.fn()]
  const { isread, threeReadFn, readPopFn } = useConsent(login)

  threeReadFn({ cb: outside })
  await readPopFn(false)
  expect(isread.value).toBe(false)
  await readPopFn(true)
  expect([login.mock.calls.length, outside.mock.calls.length]).toEqual([1, 0])

  threeReadFn({ cb: outside })
  await readPopFn(true)
  expect([login.mock.calls.length, outside.mock.calls.length]).toEqual([1, 1])
})
