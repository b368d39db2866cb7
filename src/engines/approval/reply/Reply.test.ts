import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { HOUR, SECOND } from '@/lib'
import { definePages, push } from '@/shell'
import { useAppStore } from '@/store'
import { settle, startApp } from '@/testing'
import Reply from './Reply.vue'

test('the time of a reply goes on while the list is open', async () => {
  await startApp()
  useAppStore().setMsgTimingFn()
  const reply = { create_time: Date.now() / SECOND, reply_content: '已整改', reply_file: [] }
  const component = () => h(Reply, { card: { id: '1', ca_id: '2', reply } })
  definePages({ 'pages/developer/empty': { settings: {}, component } })
  push('pages/developer/empty')
  await settle()
  const timeText = () => document.querySelector('[data-page]:not([inert]) small')?.textContent
  expect(timeText()).toBe('刚刚')
  await vi.advanceTimersByTimeAsync(3 * HOUR)
  expect(timeText()).toBe('3小时前')
})
