import { expect, test, vi } from 'vitest'
import { onShow, pressBack } from '@/shell'
import { settle, startApp } from '@/testing'
import { isSure, popup } from '.'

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

test('a question closes with what it is about, and then has no answer', async () => {
  const [app, gone] = [await startApp(), new AbortController()]
  const answer = isSure('放弃？', { signal: gone.signal })
  await settle()
  gone.abort()
  await settle()
  expect([await answer, app.dialogs()]).toEqual([false, []])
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
