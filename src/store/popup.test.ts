import { expect, test, vi } from 'vitest'
import { onShow, pressBack } from '@/shell'
import { settle, startApp } from '@/testing'
import { popup } from '.'

test.each([
  [{ content: '<b>删除？</b>', confirmText: '' }, '<b>删除？</b>取消确认'],
  [{ title: '提示', content: { errMsg: '超时' }, showCancel: 0 as const }, '提示超时确认'],
])('%j shows %s', async (options, text) => {
  const app = await startApp()
  popup.open(options)
  await settle()
  expect(app.dialogs().map((shown) => shown.replace(/\s/g, ''))).toEqual([text])
})

test.each([
  [false, ['show dialog', 'confirm']],
  [true, ['confirm', 'show dialog']],
])('with before %s the order is %j', async (before, order) => {
  const log: string[] = []
  const app = await startApp(() => onShow((reason) => log.push(`show ${reason}`)))
  popup.open({ before, confirm: () => log.push('confirm') })
  await settle()
  await app.tap('确认')
  expect(log.slice(1)).toEqual(order)
})

test('each dialog keeps its own callbacks, and Back calls none', async () => {
  const app = await startApp()
  const [lower, upper] = [vi.fn(), vi.fn()]
  popup.open({ cancel: lower })
  popup.open({ confirm: upper, cancel: upper })
  await settle()
  pressBack('key')
  await settle()
  await app.tap('取消')
  expect([lower.mock.calls.length, upper.mock.calls.length, app.dialogs()]).toEqual([1, 0, []])
})
