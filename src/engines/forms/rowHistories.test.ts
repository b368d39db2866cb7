// Random histories of rows that are edited on their page, beside a script that computes them. A reload at any moment may not change
// an amount. HISTORIES=20000 lets it run longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { SECOND } from '@/lib'
import { definePages, pressBack, push, relaunch } from '@/shell'
import { drawFrom, settle, startApp } from '@/testing'
import KwForm from './KwForm.vue'
import { field, list } from './model/samples'
import { loadTestEngine } from './script/testEngine'
import { useForm, type Form } from './useForm'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 20)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)

/** Between two inputs, and before Back. All of it ends before the first run is due, or begins after it. */
const PAUSE = 80

const HEARD = [['input'], ['change'], ['blur'], ['input', 'change'], ['input', 'blur']]
const CAUSES = ['.count, .price', 'input']
const FIRST_DEEDS = ['computeAll()', '']
const DEEDS = [
  'computeAll()',
  'compute([...all("." + event.target.className)].indexOf(event.target))',
  'setTimeout(computeAll, 300)',
]

const scriptOf = (heard: readonly string[], causes: string, firstDeed: string, deed: string) => `
  var rows = document.getElementById('isKwList')
  var all = (selector) => rows.querySelectorAll(selector)
  function compute(index) {
    var sum = all('.sum')[index]
    var product = String(all('.count')[index].value * all('.price')[index].value)
    if (sum.value === product) return
    sum.value = product
    sum.dispatchEvent(new Event('input'))
  }
  var computeAll = () => all('.sum').forEach((_, index) => compute(index))
  var heard = ${JSON.stringify(heard)}
  if (rows) {
    ${firstDeed}
    for (const type of heard)
      rows.addEventListener(type, (event) => { if (event.target.matches('${causes}')) ${deed} }, true)
  } else {
    function put(selector, value) {
      var input = document.querySelector(selector)
      input.value = value
      input.dispatchEvent(new Event('input'))
    }
    put('.total', '100')
    for (const type of heard)
      document.querySelector('.hours').addEventListener(type, (event) => put('.pay', event.target.value * 30))
  }`

await loadTestEngine()

/** In a browser, an input that loses the focus first tells of its change. */
function typeInto(input: HTMLInputElement, text: string): void {
  input.value = text
  input.dispatchEvent(new Event('input', { bubbles: true }))
  const tell = () => input.dispatchEvent(new Event('change', { bubbles: true }))
  input.addEventListener('blur', tell, { capture: true, once: true })
}

async function play(seed: number): Promise<void> {
  const app = await startApp()
  const drawScript = drawFrom(seed)
  const pick = <Item>(items: readonly Item[]) => items[drawScript(items.length)] as Item
  const firstDeed = pick(FIRST_DEEDS)
  const table_js = scriptOf(pick(HEARD), pick(CAUSES), firstDeed, pick(DEEDS))
  let form!: Form
  const component = defineComponent(() => {
    form = useForm()
    const columns = [field('Num', 'count'), field('Num', 'price'), field('Money', 'sum')]
    // Both sums were agreed by hand.
    const rows = [
      { count: '2', price: '3', sum: '5' },
      { count: '4', price: '5', sum: '19' },
    ]
    form.start({
      table_js,
      table_field: [
        list('rows', columns, rows),
        field('Textbox', 'note'),
        field('Money', 'total'),
        field('Num', 'hours'),
        field('Money', 'pay'),
      ],
    })
    return () => h(KwForm, { form })
  })
  definePages({ 'pages/developer/empty': { settings: {}, component } })

  const top = () => document.querySelector('[data-page]:not([inert])')
  const isDrawn = () => vi.waitUntil(() => top()?.querySelector('.kw-form input'), { interval: 1 })
  async function wait(time: number): Promise<void> {
    await vi.advanceTimersByTimeAsync(time)
    await settle()
  }
  async function tapAll(selector: string): Promise<void> {
    await wait(1)
    for (const button of top()?.querySelectorAll<HTMLElement>(selector) ?? []) button.click()
    await settle()
  }

  function type(name: string, text: string): void {
    const input = top()?.querySelector<HTMLInputElement>(`input[aria-label=${name}]`)
    input?.focus()
    if (input) typeInto(input, text)
  }

  async function openRows(): Promise<void> {
    await tapAll('[aria-label="打开rows"]')
    await vi.waitUntil(() => top()?.querySelector('[aria-expanded=false]'), { interval: 1 })
  }

  async function edit(isReloaded: boolean) {
    const draw = drawFrom(-seed)
    const steps: string[] = []
    relaunch('pages/index')
    await settle()
    push('pages/developer/empty')
    await isDrawn()
    await wait(SECOND)
    form.cells.value[1]?.enter('请尽快')
    await openRows()
    await tapAll('[aria-expanded=false]')
    for (let count = 1 + draw(4); count > 0; count--) {
      await wait(PAUSE)
      const name = ['count', 'price', 'sum', 'sum'][draw(4)] ?? ''
      const row = draw(2)
      const input = top()?.querySelectorAll<HTMLInputElement>(`input[aria-label=${name}]`)[row]
      input?.focus()
      await settle()
      const text = draw(4) > 0 ? String(10 + draw(80)) : ''
      if (input && text) typeInto(input, text)
      steps.push(`${name} ${row}: ${text}`)
    }
    const moment = draw(60)
    if (isReloaded) {
      await wait(moment)
      await app.restart()
      // Once more, while the rows may still be computed.
      await wait(draw(150))
      if (draw(2) === 0) await app.restart()
    } else {
      await wait(PAUSE)
      pressBack('arrow')
    }
    await isDrawn()
    await wait(SECOND)
    type('hours', '7')
    if (isReloaded) await app.restart()
    await isDrawn()
    await wait(SECOND)
    // Agreed by hand, like the rows' sums.
    type('total', '99')
    await wait(SECOND)
    const finishing = form.inside.script.finishWork()
    await wait(5 * SECOND)
    expect(await finishing).toBe(true)
    const [table] = form.fields.value
    const rows = table?.element === 'List' ? table.listData.rowData : []
    return {
      rows: rows.map(({ count, price, sum }) => [count, price, sum].map(Number)),
      others: form.cells.value.slice(2).map(({ text }) => text),
      steps,
    }
  }

  const expected = await edit(false)
  expect(await edit(true), `FIRST_SEED=${seed}: ${table_js}`).toEqual(expected)
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: a reload changes no amount',
  play,
)
