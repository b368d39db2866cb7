// The real interpreter and the real runner; only the worker between them is played.
import wasm from '@jitl/quickjs-wasmfile-release-sync/wasm?url&inline'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { reactive } from 'vue'
import { MINUTE } from '@/lib'
import type { FormField } from '@/server'
import { Cell, keyOf } from '../model/cell'
import { field, list } from '../model/samples'
import { createPendingWork, type Job } from '../pendingWork'
import { createRowsAtWork, type RowsAtWork } from '../rowsAtWork'
import { createInterpreter } from './interpreter'
import { createMirror } from './mirror'
import type { Call, Readiness } from './protocol'
import { createScriptRunner } from './runner'

const binary = await (await fetch(wasm)).arrayBuffer()
const PUT = `function put(selector, value, init) {
  var input = document.querySelector(selector)
  input.value = value
  input.dispatchEvent(new InputEvent('input', init))
};`

let readiness: Readiness
let whileRunning: (() => void) | undefined
let calls: Call[]

beforeEach(() => {
  readiness = 'ready'
  whileRunning = undefined
  calls = []
  // The clock runs three times as fast, and jumps by a minute when the script begins: the time before is not its own work.
  const now = performance.now.bind(performance)
  let lateness = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now() * 3 + lateness)
  class PlayedWorker {
    onmessage?: (event: { data: unknown }) => void
    answer = createInterpreter(binary).finally(() => this.onmessage?.({ data: readiness }))
    terminate = vi.fn()
    async postMessage(call: Call) {
      calls.push(call)
      const data = (await this.answer)(structuredClone(call), () => {
        lateness += MINUTE
        this.onmessage?.({ data: 'begun' })
      })
      whileRunning?.()
      this.onmessage?.({ data })
    }
  }
  vi.stubGlobal('Worker', PlayedWorker)
})

function host(script: string, fields: FormField[], entered?: FormField) {
  const work = createPendingWork()
  const toasts: string[] = []
  const removeCard = vi.fn()
  const toast = { show: (text: string) => toasts.push(text) }
  const cells = { value: reactive(fields).map((held) => new Cell(held)) }
  const mirror = createMirror({
    rootId: 'indexForm',
    cells,
    toast,
    removeCard,
    typedKey: { value: entered && keyOf(entered) },
  })
  const runner = createScriptRunner(PUT + script, mirror, work)
  onTestFinished(() => runner.end())
  function run() {
    runner.run()
    return work.finish()
  }
  function type(into: FormField, value: string) {
    runner.hear('focus', keyOf(into))
    Object.assign(reactive(into), { value })
    runner.hear('input', keyOf(into))
    return work.finish()
  }
  return { run, type, runner, work, toasts, removeCard }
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
  const { run, toasts } = host(`put('#formJsToastInput', String(${expression}))`, fields)
  await run()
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
  ['a write before an endless loop', `put('.f', '新'); for (;;) try { for (;;); } catch (error) {}`, '旧'],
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
  ['a text without end', `put('.f', 'x'.repeat(5e6))`, '旧'],
])('%s leaves the field at the right value', async (_, script, value) => {
  const written = field('Textbox', 'f', { value: '旧' })
  await host(script, [written]).run()
  expect(written.value).toBe(value)
})

test('a keystroke sends the field that it has changed, and an event without a listener is no work', async () => {
  const typed = field('Textbox', 'a')
  const table = list('rows', [field('Num', 'count')], [{ count: '2' }, { count: '3' }], { pattern: '2' })
  const { run, type, runner, work } = host(`document.addEventListener('input', () => {})`, [typed, table])
  await run()
  await type(typed, '1')
  const values = calls.map(({ changed }) => changed.flatMap(({ value }) => value || []))
  expect(values).toEqual([['2', '3'], ['1']])
  runner.hear('blur', keyOf(typed))
  expect(work.isBusy()).toBe(false)
})

test('a slider and a card cannot be written, but a card can be cleared away', async () => {
  const [slider, table] = [field('Slider', 's', { value: '5' }), cards()]
  const script = `put('.s', '9'); put('.amount', '9'); document.querySelectorAll('.force-clear')[1].click()`
  const { run, removeCard } = host(script, [slider, table])
  await run()
  expect([slider.value, table.listData.rowData[0]?.amount]).toEqual(['5', '1'])
  expect(removeCard.mock.calls).toEqual([[table, table.listData.rowData[1]]])
})

test('listeners go on after the run, and the next run sets them once more and not twice', async () => {
  const [from, to] = [field('Num', 'from'), field('Textbox', 'to')]
  const script = `var from = document.querySelector('.from')
    function add() { put('.to', document.querySelector('.to').value + from.value) }
    if (!from.dataset.isBound) from.addEventListener('focus', () => (from.oninput = add))
    from.dataset.isBound = 1`
  const { run, type } = host(script, [from, to])
  await run()
  await type(from, '1')
  await run()
  await type(from, '2')
  expect(to.value).toBe('12')
})

test('a run does first what the script has put off', async () => {
  const [count, sum] = [field('Num', 'count'), field('Num', 'sum')]
  const { run, type, runner } = host(
    `document.querySelector('.count').oninput = ({ target }) => setTimeout(() => put('.sum', target.value * 3), 300)`,
    [count, sum],
  )
  await run()
  whileRunning = vi.fn<() => void>().mockImplementationOnce(runner.run)
  await type(count, '7')
  expect(sum.value).toBe('21')
})

test('what is typed after a pick is heard by the run for that pick, also where the script is slow', async () => {
  const [kind, count, sum] = [field('Textbox', 'kind'), field('Num', 'count'), field('Num', 'sum')]
  const script = `document.querySelector('.kind').oninput = () => {}
    if (document.querySelector('.kind').value === '计件')
      document.querySelector('.count').oninput = ({ target }) => put('.sum', target.value * 3)`
  const { run, type, runner } = host(script, [kind, count, sum])
  await run()
  whileRunning = vi.fn<() => void>().mockImplementationOnce(() => {
    runner.run()
    void type(count, '7')
  })
  await type(kind, '计件')
  expect(sum.value).toBe('21')
})

test('a slow script is asked for its timers once, so that it soon hears the next keystroke', async () => {
  const [count, price] = [field('Num', 'count'), field('Num', 'price')]
  const script = `var timer
    document.addEventListener('input', () => (clearTimeout(timer), (timer = setTimeout(() => {}, 200))))`
  const { run, type, work } = host(script, [count, price])
  await run()
  whileRunning = () => void work.finish()
  void type(count, '7')
  await type(price, '3')
  expect(calls.map(({ task }) => task.kind)).toEqual(['run', 'event', 'event', 'tick'])
})

test('what is typed after the time of a late timer wins over what the timer writes', async () => {
  const [count, sum] = [field('Num', 'count'), field('Num', 'sum')]
  const { run, type } = host(
    `document.querySelector('.count').oninput = ({ target }) => setTimeout(() => put('.sum', target.value * 3), 1)`,
    [count, sum],
  )
  await run()
  whileRunning = vi.fn<() => void>().mockImplementationOnce(() => void type(sum, '20'))
  await type(count, '7')
  expect(sum.value).toBe('20')
})

test('an amount that is written while its input has the focus can be typed on', async () => {
  const [amount, total] = [field('Money', 'amount', { value: '7' }), field('Money', 'total')]
  await host(`put('.amount', '0.00'); put('.total', '0.00')`, [amount, total], amount).run()
  expect([amount.value, total.value]).toEqual(['', '0.00'])
})

test('a run that waited already does not stand for the one that is owed to rows still being finished', async () => {
  const [rows, total] = [field('Textbox', 'a', { value: '旧' }), field('Textbox', 'b')]
  const { run, runner } = host(`put('.b', document.querySelector('.a').value)`, [rows, total])
  runner.run()
  runner.after(
    new Promise<void>((finish) => (whileRunning = finish)).then(() => void (reactive(rows).value = '新')),
  )
  await run()
  expect(total.value).toBe('新')
})

test('what is typed while the script runs wins over what the script writes', async () => {
  const [typed, other] = [field('Textbox', 'a'), field('Textbox', 'b')]
  whileRunning = () => void (reactive(typed).value = '我打的')
  await host(`put('.a', '脚本'); put('.b', '脚本')`, [typed, other]).run()
  expect([typed.value, other.value]).toEqual(['我打的', '脚本'])
})

test('what was typed before a run is asked for does not stand against it, also if another run waits already', async () => {
  const typed = field('Textbox', 'f')
  const { run, type } = host(`put('.f', '脚本')`, [typed])
  void run()
  void type(typed, '我打的')
  await run()
  expect(typed.value).toBe('脚本')
})

test.each([
  ['45.00', '45'],
  ['0.00', ''],
])(
  'an amount of %s that is looked at while the script runs is computed all the same',
  async (value, shown) => {
    const amount = field('Money', 'amount', { value })
    whileRunning = () => void (reactive(amount).value = shown)
    await host(`put('.amount', '40.00')`, [amount], amount).run()
    expect(amount.value).toBe('40')
  },
)

test('a run is owed for as long as the interpreter cannot be fetched', async () => {
  const written = field('Textbox', 'f')
  readiness = 'unreachable'
  const { run, runner } = host(`put('.f', '新')`, [written])
  await run()
  expect([runner.isOwed(), written.value]).toEqual([true, ''])
  readiness = 'ready'
  await run()
  expect([runner.isOwed(), written.value]).toEqual([false, '新'])
})

test('what was typed before the interpreter came is computed once, but not over an amount typed since', async () => {
  const [count, agreed, sum] = [field('Num', 'count'), field('Num', 'agreed'), field('Num', 'sum')]
  const script = `document.querySelector('.count').oninput = ({ target }) => {
    var product = String(target.value * 3)
    if (document.querySelector('.agreed').value !== product) put('.agreed', product)
    put('.sum', document.querySelector('.sum').value + product)
  }`
  const { run, type, runner } = host(script, [count, agreed, sum])
  readiness = 'unreachable'
  await type(count, '7')
  await type(agreed, '20')
  expect(runner.isOwed()).toBe(true)
  readiness = 'ready'
  await run()
  await run()
  expect([agreed.value, sum.value]).toEqual(['20', '21'])
  await type(count, '7')
  expect(agreed.value).toBe('21')
})

test('what was typed during a failed fetch is heard by a run that waited already', async () => {
  const [count, sum] = [field('Num', 'count'), field('Num', 'sum')]
  const { run, type, runner } = host(
    `document.querySelector('.count').oninput = ({ target }) => put('.sum', String(target.value * 3))`,
    [count, sum],
  )
  readiness = 'unreachable'
  void run()
  void type(count, '7')
  await Promise.resolve()
  runner.after(vi.waitUntil(runner.isOwed).then(() => (readiness = 'ready')))
  await run()
  expect(sum.value).toBe('21')
})

test('what is typed into rows that were opened again wins over the script of their first page', async () => {
  const amount = field('Money', 'amount')
  readiness = 'unreachable'
  const first = host(`put('.amount', '7')`, [amount])
  await first.run()
  readiness = 'ready'
  await host('', [amount]).type(amount, '20')
  first.runner.runLate()
  await first.work.finish()
  expect([first.runner.isOwed(), amount.value]).toEqual([false, '20'])
})

test.each<[Parameters<RowsAtWork['restore']>[0], string]>([
  [[{ id: 'rows', steps: ['run'] }], '21'],
  [[{ id: 'rows', steps: [['input', 1]] }], '14'],
  // The row with the other count was deleted.
  [
    [
      {
        id: 'rows',
        steps: [
          ['input', 1],
          ['input', -1],
        ],
      },
    ],
    '14',
  ],
  // As drafts were kept before an update.
  [[{ id: 'rows', isRunDue: true, unheard: [] }], '21'],
  [[{ id: 'rows', isRunDue: true, unheard: [['input', 1]] }], '14'],
  [[{ id: 'rows', isRunDue: false, unheard: [['input', 1]] }], '14'],
  // And before an earlier one.
  [[{ id: 'rows', unheard: [] }], '21'],
  [[{ id: 'rows', unheard: [['input', 1]] }], '14'],
])('after a reload with %j left to do, an amount is %s', async (kept, expected) => {
  const table = list('rows', [field('Num', 'count'), field('Num', 'sum')], [{ count: '7', sum: '5' }])
  const script = `${PUT}
    put('.sum', document.querySelector('.count').value * 3)
    document.querySelector('.count').oninput = ({ target }) => put('.sum', target.value * 2)`
  const waitFor = vi.fn<(job: Job) => void>()
  const rowsAtWork = createRowsAtWork({
    cells: { value: [new Cell(reactive(table))] },
    removeCard: vi.fn(),
    script: { getText: () => script, waitFor, runAfterChange: vi.fn() },
  })
  rowsAtWork.restore(kept)
  rowsAtWork.resume()
  expect(await waitFor.mock.calls[0]?.[0]()).toBe(true)
  expect(table.listData.rowData[0]?.sum).toBe(expected)
})
