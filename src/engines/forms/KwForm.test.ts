// What the pages with fixed lists of fields rely on.
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { FormField } from '@/server'
import { definePages, openPaths, push } from '@/shell'
import { useAppStore } from '@/store'
import { settle, startApp } from '@/testing'
import type { FormOptions } from './formTypes'
import KwForm from './KwForm.vue'
import { field, list } from './model/samples'
import { useForm } from './useForm'

const topPage = () => document.querySelector('[data-page]:not([inert])')

async function show(table_field: FormField[], options: FormOptions = {}, slots = {}) {
  const app = await startApp()
  const component = defineComponent(() => {
    const form = useForm(options)
    form.start({ table_field })
    return () => h(KwForm, { form }, slots)
  })
  definePages({ 'pages/developer/empty': { settings: {}, component } })
  push('pages/developer/empty')
  await settle()
  return app
}

function inputOf(title: string): HTMLInputElement {
  const input = topPage()?.querySelector<HTMLInputElement>(`input[aria-label=${title}]`)
  if (!input) throw new Error(`No input is called ${title}`)
  return input
}

/** Enters an input, types into it if there is a text, and leaves it. */
async function visit(title: string, text?: string) {
  const input = inputOf(title)
  vi.advanceTimersByTime(1)
  input.focus()
  await settle()
  if (text !== undefined) Object.assign(input, { value: text }).dispatchEvent(new Event('input'))
  input.blur()
  await settle()
}

test('a page draws its own fields and the right side of a caption, unless they are hidden', async () => {
  const fields = [
    field('Caption', '标题', { captionRight: true }),
    field('slot', 'plan', { value: '计划' }),
    { ...field('slot', 'receivers', { value: '3人' }), field_sign: 'no' },
    field('slot', 'secret', { isHidden: 1 }),
    field('Switch', '仍显示', { isHidden: true }),
    field('Switch', '收据', { customClass: 'hide' }),
  ]
  const slots = {
    captionRight: () => '右侧',
    plan: ({ field: { value } }: { field: FormField }) => value,
    receivers: ({ field: { value } }: { field: FormField }) => value,
    secret: () => '秘密',
  }
  await show(fields, {}, slots)
  expect(topPage()?.textContent.replace(/\s/g, '')).toBe('标题右侧计划3人仍显示')
})

test('a page paints a field, and holds back a pick that needs its project, but no other', async () => {
  const fields = [
    field('Bringback', 'contract', { value: '合同', customClass: 'red' }),
    field('Bringback', 'person', { value: '负责人' }),
  ]
  const app = await show(fields, { bill: ({ id }) => (id === 'contract' ? 'no' : undefined) })
  expect(topPage()?.querySelector('.red')?.textContent).toBe('contract合同')
  await app.tap('合同')
  expect([app.toast(), openPaths().length]).toEqual(['请先选择项目!', 2])
  await app.tap('负责人')
  expect(openPaths()).toContain('pages/workbench/bringbackList')
})

test('the bond form learns which amount is being typed, and its ratio is not rounded', async () => {
  const cusBlur = vi.fn()
  await show([field('Num', 'bzjje'), field('Num', 'bzjbl')], { titleText: '保证金申请', cusBlur })
  await visit('bzjbl', '12.5')
  expect([inputOf('bzjbl').value, cusBlur.mock.calls]).toEqual(['12.5', []])

  inputOf('bzjje').focus()
  expect(useAppStore().handleValue).toEqual({ bzjje: true, bzjbjje: false })
  await visit('bzjje', '7')
  expect([inputOf('bzjje').value, useAppStore().handleValue.bzjje]).toEqual(['7.00', false])
})

test('in a budget change, a subtotal follows its share only when that has been changed', async () => {
  await import('./pages/custom/listList2.vue')
  const columns = [field('Num', 'zhanhetongbili'), field('Money', 'xiaoji')]
  const app = await show([
    field('Textbox', 'hetongjine', { value: '3000' }),
    list('劳务', columns, [], { pattern: '1', kwCustomTyPe: 'yusuanbiangeng' }),
  ])
  await app.tap('新增劳务')
  await vi.waitFor(() => inputOf('xiaoji'))
  await visit('xiaoji', '1000')
  await visit('zhanhetongbili')
  expect([inputOf('zhanhetongbili').value, inputOf('xiaoji').value]).toEqual(['33.33', '1000.00'])
  await visit('zhanhetongbili', '10')
  expect(inputOf('xiaoji').value).toBe('300.00')
})
