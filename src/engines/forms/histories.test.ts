// Random histories of a record that several people edit over a bad network. HISTORIES=20000 lets it run longer, and
// FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { removeRow } from './fields/rows'
import { Cell, cellsOfRow, touch } from './model/cell'
import { field, list } from './model/samples'
import { blankRow } from './model/tables'
import { deepCloneByJSON, SECOND, sumOfAmounts, textOf } from '@/lib'
import { apiRequest, type FormField, type ListRow } from '@/server'
import { relaunch } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { saveForm } from './saveForm'
import { useForm, type Form } from './useForm'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const NAMES = ['甲', '乙', '丙'] as const
/** Those of the first rows. Nobody changes them, so they show whether a row is there in two versions. */
const PRICES = ['1.00', '2.00', '3.00']
/** By what a server may tell saved rows apart. */
const ROW_KEYS = [['id', 'pk_id'], ['pk_id'], []] as const

type Draw = ReturnType<typeof drawFrom>

/** What follows from the rows: here, the sum of the numbers in their names. */
const totalOf = (rows: readonly ListRow[]) =>
  sumOfAmounts(rows.map(({ 名称 }) => textOf(名称).replace(/\D/g, '')))

const rowsIn = (fields: readonly FormField[]) =>
  fields.flatMap((held) => (held.element === 'List' ? held.listData.rowData : []))

/** Takes a save whole or not at all, writes amounts and empty cells in its own way, and keeps no order. */
function playServer(draw: Draw) {
  let lastId = 0
  const rowKeys = ROW_KEYS[draw(ROW_KEYS.length)] ?? []
  const idOf = ({ id, pk_id }: ListRow) => id || pk_id
  function stored(row: ListRow): ListRow {
    const id = idOf(row) || String(++lastId)
    const 单价 = row.单价 ? Number(row.单价).toFixed(2) : null
    return { ...Object.fromEntries(rowKeys.map((key) => [key, id])), 名称: row.名称, 单价 }
  }
  const record = {
    main: Object.fromEntries(NAMES.map((name) => [name, `${name}0`])) as Record<string, unknown>,
    明细: PRICES.map((单价, index) => stored({ 名称: `行${index}`, 单价 })),
  }
  const total = { 合计: totalOf(record.明细) }
  const texts = () => [...Object.values(record.main), ...record.明细.map((row) => row.名称)].map(textOf)

  return {
    texts,
    isSumRight: () => Number(total.合计) === totalOf(record.明细),
    /** Without keys, both versions of a row have to stay. */
    hasTwice: (price: string) =>
      rowKeys.length > 0 && record.明细.filter(({ 单价 }) => 单价 === price).length > 1,
    read() {
      record.明细.sort(() => draw(3) - 1)
      return deepCloneByJSON({ ...record, main: { ...record.main, ...total } })
    },
    /** Gives false if the fields have a row that somebody else has deleted. */
    take(fields: readonly FormField[]): boolean {
      const rows = rowsIn(fields)
      if (rows.some((row) => idOf(row) && !record.明细.some((held) => idOf(held) === idOf(row)))) return false
      record.明细 = rows.map(stored)
      for (const { field_sign, value } of fields)
        for (const part of [record.main, total])
          if (field_sign in part) Object.assign(part, { [field_sign]: value })
      return true
    },
    change(text: string): void {
      const row = record.明细[draw(record.明细.length + 2)]
      if (draw(2) === 0) record.main[NAMES[draw(3)] ?? ''] = text
      else if (!row) record.明细.push(stored({ 名称: text }))
      else if (draw(3) === 0) record.明细.splice(record.明细.indexOf(row), 1)
      else row.名称 = text
      total.合计 = totalOf(record.明细)
    },
  }
}

const recordOf = (data: ReturnType<ReturnType<typeof playServer>['read']>) => ({
  config: {
    table_field: [
      ...NAMES.map((name) => field('Textbox', name)),
      field('Money', '合计'),
      list('明细', [field('Textbox', '名称'), field('Money', '单价')], []),
    ],
  },
  data,
})

const FATES = [
  'answered',
  'answered',
  'refused',
  'lost',
  'unanswered',
  'unanswered',
  'silent',
  'late',
] as const

async function startHistory(seed: number) {
  const draw = drawFrom(seed)
  const server = playServer(draw)
  let form!: Form
  const app = await startApp(() => {
    form = useForm({ formulas: { 合计: (fields) => totalOf(rowsIn(fields)) } })
    form.load(recordOf(server.read()))
  })

  const steps: string[] = []
  /** Texts that others have replaced or deleted, and those that the user has. */
  const gone = { byOthers: new Set<string>(), byUser: new Set<string>() }
  /** What the user has entered since the last success. It stands, whatever others have made of the value. */
  const typed = new Set<string>()
  let takenCount = 0
  let lastText = 0

  const table = () => {
    const found = form.fields.value.find((held) => held.element === 'List')
    if (!found) throw new Error('There is no table')
    return found
  }
  const shownTexts = () =>
    [
      ...form.cells.value.slice(0, NAMES.length),
      ...table().listData.rowData.map((row) => cellsOfRow(table(), row)[0]),
    ].map((cell) => cell?.text ?? '')

  function write(cell: Cell | undefined, text: string): void {
    if (!cell) return
    gone.byUser.add(cell.text)
    gone.byUser.delete(text)
    typed.add(text)
    cell.enter(text)
  }

  function edit(): void {
    const text = `我${++lastText}`
    const rows = table().listData.rowData
    const row = rows[draw(rows.length + 2)]
    const name = draw(NAMES.length)
    const first = `${NAMES[name] ?? ''}0`
    if (draw(2) === 0)
      write(form.cells.value[name], draw(4) === 0 && !gone.byOthers.has(first) ? first : text)
    else if (!row) {
      rows.push({ ...blankRow(table().listData), 名称: text, 单价: draw(2) === 0 ? '95' : '' })
      touch(table())
    } else if (draw(3) === 0) {
      gone.byUser.add(textOf(row.名称))
      removeRow(form.inside, table(), row)
    } else write(cellsOfRow(table(), row)[0], text)
    form.cells.value[NAMES.length]?.compute(totalOf(rows))
  }

  function changeByOthers(): void {
    const before = server.texts()
    server.change(`他${++lastText}`)
    const replaced = before.filter((text) => !server.texts().includes(text))
    // If somebody puts a field's first text back, it looks as if they had never changed the field.
    const first = NAMES.filter((_, index) => replaced.includes(before[index] ?? '')).map((name) => `${name}0`)
    for (const text of [...replaced, ...first]) gone.byOthers.add(text)
  }

  const take = (fields: FormField[]) => server.take(fields) && ++takenCount > 0

  async function answer(request: SentRequest, isOffline: boolean): Promise<void> {
    if (!request.url.endsWith('/save')) {
      if (isOffline || draw(6) === 0) await request.fail()
      else await request.answer({ code: 1, data: server.read() })
      return
    }
    const fields = request.body as FormField[]
    const fate = FATES[draw(FATES.length)] ?? 'lost'
    steps.push(fate)
    if (fate === 'answered') await request.answer({ code: take(fields) ? 1 : 0, msg: '' })
    else if (fate === 'refused') await request.answer({ code: 0, msg: '金额有误' })
    else {
      if (fate === 'late') setTimeout(() => take(fields), draw(20) * SECOND)
      else if (fate !== 'lost') take(fields)
      if (fate !== 'silent') await request.fail()
    }
  }

  async function restart(): Promise<void> {
    steps.push('restart')
    await app.restart()
  }

  async function readDialogs(): Promise<void> {
    while (app.dialogs().length > 0) await app.tap('确认')
  }

  /** Gives true where the user has been told that it is saved. */
  async function save(): Promise<boolean> {
    const isOffline = draw(2) === 0
    let result: unknown = 'running'
    saveForm(form, {
      is: 'saved',
      fetchPresent: async () =>
        recordOf((await apiRequest<ReturnType<typeof server.read>>({ url: '/api/record' })).data),
      send: ({ fields }, arrival) =>
        apiRequest({ url: '/api/save', isWrite: true, data: fields, ...arrival }),
    }).then(
      (saved) => (result = saved),
      () => (result = undefined),
    )
    let hasSent = false
    while (result === 'running') {
      await settle()
      for (const request of app.sent.splice(0)) {
        await answer(request, hasSent && isOffline)
        hasSent ||= request.url.endsWith('/save')
      }
      await readDialogs()
      if (hasSent && draw(12) === 0) {
        await restart()
        break
      }
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    await readDialogs()
    // A late save has arrived before the user goes on.
    await vi.advanceTimersByTimeAsync(20 * SECOND)
    return result !== 'running' && result !== undefined
  }

  function expectSound(shown: readonly string[], before: number): void {
    const texts = server.texts()
    const about = `FIRST_SEED=${seed}: ${steps.join(', ')}`
    expect(new Set(texts).size, about).toBe(texts.length)
    expect(PRICES.filter(server.hasTwice), about).toEqual([])
    expect(server.isSumRight(), about).toBe(true)
    expect(takenCount, about).toBeGreaterThan(before)
    const lost = shown.filter((text) => !texts.includes(text) && !gone.byOthers.has(text))
    // If a colleague has changed a new row of the user's, it looks as if the row had never arrived.
    const undone = texts.filter(
      (text) => gone.byOthers.has(text) && !text.startsWith('我') && !typed.has(text),
    )
    const back = texts.filter((text) => gone.byUser.has(text))
    expect({ lost, undone, back }, about).toEqual({ lost: [], undone: [], back: [] })
  }

  return {
    async run(): Promise<void> {
      for (let step = 0; step < 12; step++) {
        const deed = draw(5)
        if (deed < 2) edit()
        else if (deed === 2) changeByOthers()
        else if (deed === 3 && draw(4) === 0) await restart()
        else {
          const [shown, before] = [shownTexts(), takenCount]
          if (await save()) {
            expectSound(shown, before)
            typed.clear()
            // The page closes with a success. They come back to it later.
            relaunch('pages/index')
            await settle()
          }
        }
        steps.push(['edit', 'edit', 'others', 'save', 'save'][deed] ?? '')
      }
    },
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: nothing is stored twice, lost, undone, or added up wrongly',
  async (seed) => (await startHistory(seed)).run(),
)
