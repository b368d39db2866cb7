import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { SECOND } from '@/lib'
import { definePages, push } from '@/shell'
import { settle, startApp } from '@/testing'
import FilterPanel from './FilterPanel.vue'
import { useFilter, type ListFilter } from './useFilter'

test('a list that was left open overnight stays, and next asks for the present day', async () => {
  const onChange = vi.fn()
  let filter!: ListFilter
  await startApp(() => {
    filter = useFilter([{ type: 'time', key: 'sent', title: '时间', value: 1 }], onChange)
  })
  expect(filter.value).toMatchObject({ sent: { start_date: Date.parse('2026/05/20') } })
  vi.setSystemTime(new Date('2026-05-21T07:30:00+08:00'))
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(filter.value).toMatchObject({ sent: { start_date: Date.parse('2026/05/21') } })
  expect(onChange).not.toHaveBeenCalled()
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
