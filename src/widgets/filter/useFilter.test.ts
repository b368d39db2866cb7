import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { SECOND } from '@/lib'
import { definePages, push } from '@/shell'
import { settle, startApp } from '@/testing'
import FilterPanel from './FilterPanel.vue'
import type { Filter } from './filterFields'
import { useFilter, type ListFilter } from './useFilter'

test.each([
  ['today', { value: 1 }, [Date.parse('2026/05/21'), Date.parse('2026/05/21 23:59:59')]],
  ['a day', { value: -1, custom: { start_date: '2026-05-20', end_date: '2026-05-20' } }, undefined],
])('a list that is left open overnight with a filter for %s', async (_, chosen, period) => {
  let filter: ListFilter | undefined
  const onChange = vi.fn<(filter: Filter) => void>()
  await startApp(() => {
    filter = useFilter([{ type: 'time', key: 'sent', title: '时间', ...chosen }], onChange)
  })
  expect(filter?.value.sent).toBeDefined()
  vi.setSystemTime(new Date('2026-05-21T07:30:00+08:00'))
  await vi.advanceTimersByTimeAsync(SECOND)
  const [start_date, end_date] = period ?? []
  expect(onChange.mock.lastCall?.[0]).toEqual(
    period && { sent: { start_date, end_date, showText: '今天', type: 'time' } },
  )
})

test('a range may reach into the new year, also where the panel has been open in the old one', async () => {
  const app = await startApp()
  let filter: ListFilter | undefined
  const component = defineComponent(() => {
    const own = (filter = useFilter([{ type: 'time', key: 'sent', title: '时间' }], () => undefined))
    return () => h(FilterPanel, { filter: own })
  })
  definePages({ 'pages/developer/empty': { settings: {}, component } })
  push('pages/developer/empty')
  await settle()
  async function openOn(day: string) {
    vi.setSystemTime(new Date(`${day}T08:00:00+08:00`))
    await vi.advanceTimersByTimeAsync(SECOND)
    filter?.open()
    await settle()
  }
  await openOn('2026-12-31')
  await app.tap('取消')
  await openOn('2027-01-01')
  await app.tap('请选择')
  await app.tap('确定')
  expect(filter?.pending).toMatchObject([{ custom: { end_date: '2027-01-01' } }])
})
