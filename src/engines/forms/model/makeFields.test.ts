import { expect, test, vi } from 'vitest'
import type { Field, FormField } from '@/server'
import { Cell } from './cell'
import { comparisonFields } from './comparisonFields'
import { savedFields, newFields } from './makeFields'
import { applyFillRules, chooseOption, linkedLists } from './fillRules'
import { field, file, list } from './samples'
import { findFault } from './submit'

const multiple = field('Choice', 'f', { type: 'multiple', value: ['默认'] })

test.each<[FormField, unknown, unknown]>([
  [field('Money', 'f', { value: '5' }), 0, 0],
  [field('Textbox', 'f', { value: '默认' }), '', ''],
  [field('Textbox', 'f', { value: '默认' }), null, ''],
  [field('Textbox', 'f', { value: '默认' }), undefined, '默认'],
  [field('Num', 'f'), undefined, 0],
  [field('Num', 'f'), '', ''],
  [field('Data', 'f', { dataType: 'date', defaultTime: true }), undefined, ''],
  [multiple, '甲,乙', ['甲', '乙']],
  [multiple, '', []],
  [field('File', 'f', { value: [file('1')] }), '', []],
  [field('Site', 'f'), '', ['', '', '', '']],
])('%j with the stored value %j holds %j', (defined, stored, value) => {
  expect(savedFields([defined], { main: { f: stored } })[0]?.value).toEqual(value)
})

test('a new form starts at the present time, at 0, and with one row inside it', () => {
  vi.setSystemTime(new Date('2026-03-05T09:07:00+08:00'))
  const inline = list('rows', [field('Textbox', 'a', { value: '默认' })], [], { pattern: '2' })
  const fields = newFields([
    field('Data', 'time', { defaultTime: true }),
    field('Data', 'date', { defaultTime: true, dataType: 'date' }),
    field('Num', 'count'),
    field('Num', 'yinhangzhanghao'),
    inline,
  ])
  expect(fields.slice(0, 4).map(({ value }) => value)).toEqual(['09:07', '2026-03-05', 0, ''])
  expect(fields[4]).toMatchObject({ listData: { rowData: [{ pk_id: '', a: '' }] } })
  expect(inline.listData.rowData).toEqual([])
})

test('a picked option shows its fields; only leaving it hides and empties them', () => {
  const relationShow = { 雨: ['photos', 'note'], 雪: ['note'] }
  const defined = [
    field('Choice', 'weather', { type: 'single', value: '雨', relationShow }),
    field('File', 'photos', { isHidden: true }),
    field('Textbox', 'note'),
  ]
  const fields = newFields(defined, { photos: [file('1')], note: '留着' })
  const [choice, photos, note] = fields
  const cell = new Cell(choice as (typeof defined)[0] & { element: 'Choice' })

  chooseOption(cell, '雨', fields)
  expect(photos).toMatchObject({ isHidden: false, isRequired: 1, value: [file('1')] })
  chooseOption(cell, '雪', fields)
  expect(photos).toMatchObject({ isHidden: true, isRequired: '0', value: [] })
  expect(note).toMatchObject({ isRequired: 1, value: '留着' })
})

test('a hidden choice takes its fields with it, and none of them holds up a save', () => {
  const own = { type: 'single', value: '有' } as const
  const defined = [
    field('Choice', 'accident', { ...own, relationShow: { 有: ['injury'] } }),
    field('Choice', 'injury', { ...own, isHidden: true, relationShow: { 有: ['clinic'] } }),
    field('Textbox', 'clinic', { isHidden: true, isRequired: 1 }),
  ]
  const load = (accident: string, form = defined) => savedFields(form, { main: { accident, injury: '有' } })
  const shownIn = (fields: FormField[]) => fields.filter(({ isHidden }) => !isHidden).map(({ id }) => id)
  const left = load('有')
  expect(shownIn(left)).toEqual(['accident', 'injury', 'clinic'])
  chooseOption(new Cell(left[0] as Field<'Choice'>), '无', left)
  for (const fields of [left, load('无'), newFields(defined)])
    expect([shownIn(fields), findFault(fields)]).toEqual([['accident'], undefined])
  // Wherever a choice stands, an approver sees all that was entered.
  expect(shownIn(load('有', [...defined].reverse()))).toEqual(['clinic', 'injury', 'accident'])
  const [table] = newFields([list('accidents', defined, [{ accident: '无', injury: '', clinic: '' }])])
  expect(table && findFault([table])).toBeUndefined()
})

test('what two choices ask for stays until neither does', () => {
  const check = { type: 'single' as const, relationShow: { 不合格: ['note'] } }
  const defined = [
    field('Choice', 'walls', check),
    field('Choice', 'roof', check),
    field('Textbox', 'note', { isHidden: true }),
  ]
  const fields = savedFields(defined, { main: { walls: '不合格', roof: '不合格', note: '漏水' } })
  const [walls, roof, note] = fields
  chooseOption(new Cell(walls as Field<'Choice'>), '合格', fields)
  expect(note).toMatchObject({ isHidden: false, value: '漏水' })
  chooseOption(new Cell(roof as Field<'Choice'>), '合格', fields)
  expect(note).toMatchObject({ isHidden: true, value: '' })
})

test('a record can be corrected after another option than the preset one was taken', () => {
  const invoice = field('Choice', 'invoice', { type: 'single', value: '是', relationShow: { 是: ['kind'] } })
  const load = (chosen: string) =>
    savedFields([invoice, field('Textbox', 'kind', { isRequired: 1 })], {
      main: { invoice: chosen, kind: '' },
    })
  expect(['否', '是'].map((chosen) => findFault(load(chosen))?.message)).toEqual([
    undefined,
    'kind不能为空！',
  ])
})

test('a pick empties what its record lacks', () => {
  const fields = [
    field('Think', 'name'),
    field('Textbox', 'number', { value: '旧的' }),
    field('File', 'files'),
  ]
  const rules = fields.map(({ id }) => ({ id, val: id }))
  applyFillRules(
    rules,
    { name: '新的' },
    fields.map((held) => new Cell(held)),
  )
  expect(fields.map(({ value }) => value)).toEqual(['新的', '', []])
})

test('several records go into the row that asked and into new ones after it', () => {
  const { listData } = list('t', [field('Textbox', 'a')], [{ a: '一' }, { id: '7', a: '二' }, { a: '三' }])
  const rules = [
    { id: 'x', val: 'a' },
    { id: 'y', val: 'id' },
  ]
  linkedLists(
    [
      { id: '90', a: '甲' },
      { id: '91', a: '乙' },
    ],
    rules,
    listData,
    listData.rowData[1] ?? {},
  )
  expect(listData.rowData).toEqual([{ a: '一' }, { id: '7', a: '甲' }, { pk_id: '', a: '乙' }, { a: '三' }])
})

test('a loaded form has no changes, and no fault that its user could not mend, with whatever its record lacks', () => {
  const defined = [
    field('Textbox', 'clerk', { fromId: 'source_username', status: '0', isRequired: 1 }),
    field('Data', 'day', { defaultTime: true, isHidden: true, isRequired: 1 }),
    field('Num', 'n'),
    field('Site', 's'),
    multiple,
    list('t', [field('Num', 'a')], [{ a: '' }]),
  ]
  const load = () => savedFields(defined, { main: {} })
  expect(comparisonFields(load(), load())).toEqual([])
  expect(findFault(load())).toBeUndefined()
})
