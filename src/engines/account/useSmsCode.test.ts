import { expect, test, vi } from 'vitest'
import { relaunch } from '@/shell'
import { settle, startApp } from '@/testing'
import { useSmsCode, type CodeType } from './useSmsCode'

async function askForCode(codeType: CodeType) {
  let sms!: ReturnType<typeof useSmsCode>
  const app = await startApp(
    () => (sms = useSmsCode({ phoneNumber: '13800000001', codeType, redirect: true })),
  )
  void sms.clickTest()
  await settle()
  return { app, sms }
}

test.each([
  ['forget', '/api/sms/code?phone=13800000001&type=1'],
  ['bind', '/api/sms/code?phone=13800000001&type='],
  ['editPassword', '/api/sms/code?phone=13800000001&type='],
  ['register', '/api/auth/check_reg'],
  ['editPhone', '/api/auth/check_reg'],
] as const)('the flow %s begins with %s', async (codeType, path) => {
  const { app } = await askForCode(codeType)
  expect(app.last().url).toBe(`https://other.test/v1${path}`)
})

test('a refused registration check sends no SMS', async () => {
  const { app } = await askForCode('register')
  await app.last().answer({ code: 0, msg: '该手机号已注册' })
  expect(app.dialogs()).toEqual(['该手机号已注册确认'])
  expect(app.sent).toHaveLength(1)
})

test('the count-down follows the clock and ends with its page', async () => {
  const { app, sms } = await askForCode('forget')
  await app.last().answer({ code: 1, data: { expires: 60 } })
  vi.setSystemTime(Date.now() + 40_500)
  await vi.advanceTimersByTimeAsync(1000)
  expect(sms.count.value).toBe(19)

  const timers = vi.getTimerCount()
  relaunch('pages/login/index')
  await settle()
  expect(vi.getTimerCount()).toBe(timers - 1)
})
