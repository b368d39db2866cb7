import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { FormField } from '@/server'
import { Cell, keyOf } from '../model/cell'
import { field, list } from '../model/samples'
import { createInterpreter } from './interpreter'
import { createScriptRunner } from './runner'
import { loadTestEngine } from './testEngine'

const PUT = `function put(selector, value, init) {
  var input = document.querySelector(selector)
  input.value = value
  input.dispatchEvent(new InputEvent('input', init))
};`

await loadTestEngine()

// An endless loop ends sooner.
beforeEach(() => {
  const now = performance.now.bind(performance)
  vi.spyOn(performance, 'now').mockImplementation(() => now() * 10)
  vi.spyOn(console, 'warn').mockReturnValue()
})

/** Runs the script once. */
async function host(script: string, fields: FormField[], entered?: FormField) {
  const interpreter = await createInterpreter()
  const toasts: string[] = []
  const announce = vi.fn()
  const runner = createScriptRunner(PUT + script, interpreter, {
    rootId: 'indexForm',
    cells: { value: reactive(fields).map((held) => new Cell(held)) },
    toast: { show: (text) => toasts.push(text) },
    announce,
    typedKey: { value: entered && keyOf(entered) },
  })
  onTestFinished(runner.end)
  runner.run()
  function type(into: FormField, value: string) {
    runner.hear('focus', keyOf(into))
    Object.assign(reactive(into), { value })
    runner.hear('input', keyOf(into))
  }
  return { type, runner, toasts, announce }
}

const cards = () =>
  list(
    'cards',
    [field('Textbox', 'name'), field('Money', 'amount')],
    [
      { name: '<甲>', amount: '1' },
      { name: '乙', amount: '2' },
    ],
    { pattern: '1' },
  )

test.each([
  [`document.getElementById('indexForm').children.length`, '5'],
  [`document.querySelector('#user .value').closest('[data-id]').dataset.id`, 'user'],
  [`document.getElementsByClassName('hide own')[0].nextElementSibling.id`, 'user'],
  [`[...document.querySelectorAll('#cards input.amount')].map((input) => input.value)`, '1,2'],
  [`document.querySelector('.list-row-item-content.name').innerText`, '<甲>'],
  [`document.querySelector('.name').innerHTML`, '&lt;甲&gt;'],
  [`document.getElementById('locked').querySelector('input')`, 'null'],
  [`(1234.5).toLocaleString('zh-CN', { minimumFractionDigits: 2 })`, '1,234.50'],
  [`new Date(2026, 2, 5).toLocaleDateString()`, '2026/3/5'],
  [
    `[typeof fetch, typeof localStorage, typeof parent, typeof postMessage, typeof host]`,
    'undefined,'.repeat(4) + 'undefined',
  ],
])('%s gives %s', async (expression, text) => {
  const fields = [
    field('Textbox', 'secret', { isHidden: true, customClass: 'own' }),
    field('Bringback', 'user'),
    field('Money', 'locked', { status: 0 }),
    cards(),
  ]
  const { toasts } = await host(`put('#formJsToastInput', String(${expression}))`, fields)
  expect(toasts).toEqual([text])
})

test.each([
  ['an input event', `put('.f', '新')`, '新'],
  ['only a value', `document.querySelector('.f').value = '新'`, '旧'],
  ['an event inside a composition', `put('.f', '新', { isComposing: true })`, '旧'],
  ['a write before a failure', `put('.f', '新'); missing(); put('.f', '更新')`, '新'],
  [
    'a write in a timer and a promise',
    `setTimeout(() => Promise.resolve().then(() => put('.f', '新')), 300)`,
    '新',
  ],
  ['a write before an endless loop', `put('.f', '新'); for (;;) try { for (;;); } catch (error) {}`, '新'],
  ['an endless recursion', `(function again() { again() })(); put('.f', '新')`, '旧'],
  [
    'a timer beside a quicker clock',
    `setTimeout(() => put('.f', '新'), 500); (function tick() { setTimeout(tick, 100) })()`,
    '新',
  ],
  [
    'a pause that the script measures itself',
    `var end = Date.now() + 300;
    (function wait() { new Date() < end ? setTimeout(wait, end - new Date()) : put('.f', '新') })()`,
    '新',
  ],
  ['an endless chain of timers', `(function again() { setTimeout(again) })()`, '旧'],
  ['a text without end', `put('.f', 'x'.repeat(2e7))`, '旧'],
])('%s leaves the field at the right value', async (_, script, value) => {
  const written = field('Textbox', 'f', { value: '旧' })
  const { runner } = await host(script, [written])
  runner.catchUp()
  expect(written.value).toBe(value)
})

test('a slider and a card cannot be written, but a card can be cleared away', async () => {
  const [slider, table] = [field('Slider', 's', { value: '5' }), cards()]
  const script = `put('.s', '9'); put('.amount', '9'); document.querySelectorAll('.force-clear')[1].click()`
  const { announce } = await host(script, [slider, table])
  expect([slider.value, table.listData.rowData[0]?.amount]).toEqual(['5', '1'])
  expect([table.listData.rowData.length, announce.mock.calls]).toEqual([1, [[table]]])
})

test('listeners go on after the run, and the next run sets them once more and not twice', async () => {
  const [from, to] = [field('Num', 'from'), field('Textbox', 'to')]
  const script = `var from = document.querySelector('.from')
    function add() { put('.to', document.querySelector('.to').value + from.value) }
    if (!from.dataset.isBound) from.addEventListener('focus', () => (from.oninput = add))
    from.dataset.isBound = 1`
  const { type, runner } = await host(script, [from, to])
  type(from, '1')
  runner.run()
  type(from, '2')
  expect(to.value).toBe('12')
})

test('however often the script writes an amount anew, it goes on', async () => {
  vi.spyOn(performance, 'now').mockReturnValue(0)
  const [count, text] = [field('Num', 'count'), field('Textbox', 'text')]
  const script = `document.querySelector('.count').oninput = ({ target }) => put('.text', target.value.padEnd(1e5))`
  const { type } = await host(script, [count, text])
  for (let key = 1; key <= 120; key++) type(count, String(key))
  expect(String(text.value).trim()).toBe('120')
})

test('the script finds a field again that was hidden and locked meanwhile, and the rows of now', async () => {
  const [amount, sum] = [field('Money', 'amount'), field('Textbox', 'sum')]
  const table = reactive(list('rows', [field('Num', 'count')], [{ count: '2' }], { pattern: '2' }))
  const { type } = await host(
    `var amount = document.querySelector('.amount')
    amount.oninput = () =>
      put('.sum', [amount, ...document.querySelectorAll('#rows .count')].map((input) => input.value))`,
    [amount, sum, table],
  )
  Object.assign(reactive(amount), { isHidden: true, status: 0 })
  Object.assign(reactive(amount), { isHidden: false, status: 1 })
  table.listData.rowData.push({ count: '3' })
  type(amount, '7')
  expect(sum.value).toBe('7,2,3')
})

test('a run does first what the script has put off, and a timer comes by itself', async () => {
  vi.useFakeTimers()
  const [count, sum] = [field('Num', 'count'), field('Num', 'sum')]
  const { type, runner } = await host(
    `document.querySelector('.count').oninput = ({ target }) => setTimeout(() => put('.sum', target.value * 3), 300)`,
    [count, sum],
  )
  type(count, '7')
  runner.run()
  expect(sum.value).toBe('21')
  type(count, '8')
  vi.advanceTimersByTime(299)
  expect(sum.value).toBe('21')
  vi.advanceTimersByTime(1)
  expect(sum.value).toBe('24')
})

test.each([
  ['', '0.00', ''],
  ['3', '3.00', '3'],
  ['700', '0.00', ''],
  ['1.002', '1.00', '1.00'],
  ['-', '-', '-'],
])('the amount "%s" can be typed on after the script has written %s', async (value, written, text) => {
  const [amount, total] = [field('Money', 'amount', { value }), field('Money', 'total')]
  await host(`put('.amount', '${written}'); put('.total', '${written}')`, [amount, total], amount)
  expect([amount.value, total.value]).toEqual([text, written])
})

test.each([
  [`parseFloat('') * 3`, ''],
  ['0.3 - 0.2 - 0.1', '0.00'],
])('an amount that is computed as %s becomes "%s"', async (expression, text) => {
  const amount = field('Money', 'f', { value: '5' })
  await host(`put('.f', ${expression})`, [amount])
  expect(amount.value).toBe(text)
})

test.each([
  'for (;;);',
  'var heap = []; for (;;) heap.push(new Array(1e6).fill(heap.length))',
  'setTimeout(() => { for (;;); }, 900)',
])('a script that has to be stopped does nothing more, and harms no other: %s', async (misdeed) => {
  const [wild, tame] = [field('Textbox', 'f'), field('Textbox', 'f')]
  const script = `document.querySelector('.f').onfocus = () => put('.f', '新')`
  const { runner } = await host(`${script}; ${misdeed}`, [wild])
  const other = await host(script, [tame])
  runner.run()
  runner.hear('focus', keyOf(wild))
  other.runner.hear('focus', keyOf(tame))
  expect([wild.value, tame.value]).toEqual(['', '新'])
})

test('the console tells of a fault, in the run and in a listener', async () => {
  const input = field('Textbox', 'f')
  const { runner } = await host(`document.querySelector('.f').onfocus = () => later(); now()`, [input])
  runner.hear('focus', keyOf(input))
  expect(JSON.stringify(vi.mocked(console.warn).mock.calls)).toMatch(/now.+later/)
})
