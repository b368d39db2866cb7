// What the pages with fixed lists of fields rely on.
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { SECOND } from '@/lib'
import type { FormField } from '@/server'
import { definePages, openPaths, push } from '@/shell'
import { settle, startApp } from '@/testing'
import type { FormOptions } from './formTypes'
import KwForm from './KwForm.vue'
import { field, list } from './model/samples'
import { loadTestEngine } from './script/testEngine'
import { useForm, type Form } from './useForm'

let form: Form

const topPage = () => document.querySelector('[data-page]:not([inert])')

async function show(table_field: FormField[], options: FormOptions = {}, slots = {}) {
  const app = await startApp()
  const component = defineComponent(() => {
    form = useForm(options)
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

async function visit(title: string, text?: string) {
  const input = inputOf(title)
  vi.advanceTimersByTime(1)
  input.focus()
  await settle()
  if (text !== undefined) Object.assign(input, { value: text }).dispatchEvent(new Event('input'))
  input.blur()
  await settle()
}

test('an amount that the script writes into an empty input is replaced by the next key, and not typed on', async () => {
  await show([field('Money', '合计')])
  const input = inputOf('合计')
  input.focus()
  await settle()
  form.cells.value[0]?.compute('1200')
  await settle()
  expect([input.value, input.selectionStart, input.selectionEnd]).toEqual(['1200', 0, 4])
})

test('a number that is typed right after the clear mark stays whole, though a script computes it, too', async () => {
  await loadTestEngine()
  await show([])
  form.start({
    table_field: [field('Num', '小计')],
    table_js: `var input = document.querySelector('input')
      input.value = 220
      input.dispatchEvent(new InputEvent('input'))`,
  })
  await vi.waitUntil(() => topPage()?.querySelector('input'))
  const input = inputOf('小计')
  expect(input.value).toBe('220')
  input.focus()
  await settle()
  topPage()?.querySelector<HTMLElement>('[aria-label=清除]')?.click()
  await settle()
  for (const key of '121') {
    await vi.advanceTimersByTimeAsync(SECOND / 4)
    input.dispatchEvent(new InputEvent('beforeinput', { bubbles: true }))
    input.setRangeText(key, input.selectionStart ?? 0, input.selectionEnd ?? 0, 'end')
    input.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await settle()
  }
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(input.value).toBe('121')
})

test('a page draws fields of any kind itself, by their sign, id or kind, unless they are hidden', async () => {
  const fields = [
    field('Caption', '标题'),
    field('slot', 'plan', { value: '计划' }),
    field('Money', 'amount', { value: '5' }),
    { ...field('slot', 'receivers', { value: '3人' }), field_sign: 'no' },
    field('slot', 'secret', { isHidden: 1 }),
    field('Switch', '仍显示', { isHidden: true }),
    field('Switch', '收据', { customClass: 'hide' }),
  ]
  const draw = ({ field: { value } }: { field: FormField }) => value
  const slots = { Caption: () => '自绘', plan: draw, amount: draw, receivers: draw, secret: () => '秘密' }
  await show(fields, {}, slots)
  expect(topPage()?.textContent.replace(/\s/g, '')).toBe('自绘计划53人仍显示')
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

test('a page may compute values, also when an input is left, and leaves alone what is being typed', async () => {
  function afterChange() {
    const [amount, sum] = form.cells.value
    if (amount && form.typedKey.value !== amount.key) amount.compute('5000.00')
    sum?.compute(`合计${amount?.text}`)
  }
  await show([field('Num', 'amount'), field('Textbox', 'sum')], { afterChange })
  const input = inputOf('amount')
  input.focus()
  Object.assign(input, { value: '7' }).dispatchEvent(new Event('input'))
  await settle()
  expect(inputOf('sum').value).toBe('合计7')
  input.blur()
  await settle()
  expect(input.value).toBe('5000.00')
})

test('a ratio is sent as a plain number but not rounded, and an account is grouped while nobody types it', async () => {
  const cusBlur = vi.fn()
  await show([field('Num', 'yinhangzhanghao'), field('Num', 'bzjbl')], { cusBlur })
  await visit('bzjbl', '１2。5')
  await visit('yinhangzhanghao', '6222 02080')
  expect([inputOf('bzjbl').value, inputOf('yinhangzhanghao').value, cusBlur.mock.calls]).toEqual([
    '12.5',
    '6222 0208 0',
    [],
  ])
  inputOf('yinhangzhanghao').focus()
  await settle()
  expect(inputOf('yinhangzhanghao').value).toBe('622202080')
})

test('an amount that is only entered and left is not rounded, and an empty one is 0', async () => {
  await show([
    field('Num', 'tons', { value: '12.345' }),
    field('Money', 'price'),
    field('Num', 'count'),
    field('Money', 'tax', { value: '0.00' }),
  ])
  for (const title of ['tons', 'price', 'count', 'tax']) await visit(title)
  expect(form.fields.value.map(({ value }) => value)).toEqual(['12.345', '0', '0', '0.00'])
  await visit('price', '7')
  expect(inputOf('price').value).toBe('7.00')
})

test('in a budget change, a subtotal follows its share only when that has been changed', async () => {
  await import('./pages/custom/listList2.vue')
  const columns = [field('Num', 'zhanhetongbili'), field('Money', 'xiaoji')]
  const app = await show([
    field('Textbox', 'hetongjine', { value: '3000' }),
    list('劳务', columns, [], { pattern: '1', kwCustomTyPe: 'yusuanbiangeng' }),
  ])
  // A table on the first screen is drawn with the form.
  await app.tap('新增劳务')
  await vi.waitFor(() => inputOf('xiaoji'))
  await visit('xiaoji', '1000')
  await visit('zhanhetongbili')
  expect([inputOf('zhanhetongbili').value, inputOf('xiaoji').value]).toEqual(['33.33', '1000.00'])
  await visit('zhanhetongbili', '10')
  expect(inputOf('xiaoji').value).toBe('300.00')
})

test('a row that is taken out of the form is announced, so that the totals follow', async () => {
  const formjsFun = vi.fn()
  const app = await show([list('明细', [field('Money', '金额')], [{}], { pattern: '2' })], { formjsFun })
  await vi.advanceTimersByTimeAsync(100)
  await app.tap('删除')
  await vi.advanceTimersByTimeAsync(SECOND)
  expect(formjsFun.mock.calls).toMatchObject([[{ listData: { rowData: [{}] } }]])
})

test('the wheels of an empty time stand at the present minute, also when they open again', async () => {
  const app = await show([field('Data', '结束', { dataType: 'dateTime', prompt: '选择时间' })])
  await app.tap('选择时间')
  await app.tap('取消')
  vi.setSystemTime(new Date('2026-05-20T18:12:00+08:00'))
  await app.tap('选择时间')
  await app.tap('确定')
  expect(form.cells.value[0]?.text).toBe('2026-05-20 18:12')
})
