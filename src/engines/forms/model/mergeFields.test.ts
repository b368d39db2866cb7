import { expect, test } from 'vitest'
import type { FormField, ListRow } from '@/server'
import { touch } from './cell'
import { areStored, holdsAll, mergeFields } from './mergeFields'
import { field, file, list } from './samples'

type Versions = [loaded: FormField, own: FormField, present: FormField]

function merged([loaded, own, present]: Versions): unknown {
  const [field] = mergeFields({ loaded: [loaded], own: [own], present: [present] })
  return field?.element === 'List' ? field.listData.rowData : field?.value
}

function touched(own: FormField): FormField {
  touch(own)
  return own
}

const amount = (value: string) => field('Money', '金额', { value })
const day = (value: string) => field('Data', '发货时间', { value })
const drawn = (value: unknown) => field('slot', '公告内容', { value })
const people = (...ids: string[]): FormField => ({
  ...field('slot', '接收人'),
  element: 'Jieshouren',
  value: ids.map((user_id) => ({ user_id })),
})
const files = (...ids: string[]) => field('File', '附件', { value: ids.map(file) })
const row = (id: string | undefined, 数量: string): ListRow => ({ id, 数量 })
const rows = (...rowData: ListRow[]) =>
  list('明细', [field('Num', '数量'), field('Textbox', '单位')], rowData)

test.each<[string, Versions, unknown]>([
  ['nobody else has changed stays the user’s', [amount('1'), touched(amount('2')), amount('1.00')], '2'],
  ['both have changed is the user’s', [amount('1'), touched(amount('2')), amount('3')], '2'],
  ['the user has not changed is as it stands now', [amount('1'), amount('1'), amount('3')], '3'],
  ['only the script has changed is left to it', [amount('1'), amount('2'), amount('3')], '3'],
  [
    'has files holds those of both',
    [files('1', '2'), touched(files('2', '3')), files('1', '2', '4')],
    [file('2'), file('4'), file('3')],
  ],
  [
    'a page draws follows others too',
    [drawn('<p>旧</p>'), drawn('<p>旧</p>'), drawn('<p>新</p>')],
    '<p>新</p>',
  ],
  [
    'the user has not changed gets the rows of others',
    [rows(row('1', '1')), rows(row('1', '1')), rows(row('1', '1'), row('2', '2'))],
    [row('1', '1'), row('2', '2')],
  ],
  [
    'has rows holds those of both',
    [
      rows(row('1', '1'), row('2', '2'), row('3', '3')),
      touched(rows(row('1', '10'), row('2', '2'), row(undefined, '5'))),
      rows(row('1', '1'), row('2', '20'), row('3', '3'), row('4', '4')),
    ],
    [row('1', '10'), row('2', '20'), row('4', '4'), row(undefined, '5')],
  ],
  [
    'has rows that both have changed or deleted holds the user’s',
    [
      rows(row('1', '1'), row('2', '2'), row('3', '3')),
      touched(rows(row('1', '10'), row('2', '20'))),
      rows(row('1', '11'), row('3', '30')),
    ],
    // The server no longer knows the second row.
    [row('1', '10'), { ...row(undefined, '20'), pk_id: '' }],
  ],
])('a field that %s', (_, versions, value) => expect(merged(versions)).toEqual(value))

test.each<[string, string, string[]]>([
  ['only a `pk_id` is known by it', '7', ['20']],
  ['no id is there in both versions', '', ['30', '20']],
])('a row with %s', (_, pk_id, left) => {
  const table = (...numbers: string[]) => rows(...numbers.map((数量) => ({ ...(pk_id && { pk_id }), 数量 })))
  const value = merged([table('1'), touched(table('20')), table('30')])
  expect((value as ListRow[]).map(({ 数量 }) => 数量)).toEqual(left)
})

test.each<[string, Versions, boolean | undefined]>([
  [
    'with new rows, beside others',
    [
      rows(row('1', '1')),
      rows(row('1', '1'), { ...row(undefined, '5'), 单位: '' }),
      rows(row('1', '1'), { ...row('2', '5'), 单位: null }, row('3', '7')),
    ],
    true,
  ],
  [
    'that has only deleted a row',
    [rows(row('1', '1'), row('2', '2')), rows(row('1', '1')), rows(row('1', '1'))],
    true,
  ],
  ['with an amount, written in the server’s way', [amount('1'), amount('2'), amount('2.00')], true],
  ['with a file', [files('1'), files('1', '2'), files('1', '2', '3')], true],
  ['that has not arrived', [rows(), rows(row(undefined, '5')), rows(row('3', '7'))], false],
  ['that cannot be told by its fields', [amount('1'), amount('1'), amount('2')], false],
])('a save is known again: one %s', (_, [loaded, own, present], isThere) =>
  expect(areStored({ loaded: [loaded], own: [touched(own)], present: [present] })).toBe(isThere),
)

test.each<[string, loaded: FormField[], own: FormField[], present: FormField[]]>([
  [
    'a row that somebody else has deleted, too',
    [rows(row('1', '1'), row('2', '2')), amount('3')],
    [touched(rows(row('1', '1'))), touched(amount('5'))],
    [rows(row('1', '1')), amount('3')],
  ],
  [
    'a total to which somebody else has come, too',
    [rows(row('1', '1')), amount('1')],
    [touched(rows(row('1', '1'), row(undefined, '4'))), amount('5')],
    [rows(row('1', '5')), amount('5')],
  ],
])('a save is not known by %s', (_, loaded, own, present) =>
  expect(areStored({ loaded, own, present })).toBe(false),
)

const plan = (jihuajine: unknown, own?: object) => drawn([{ ...own, kemu: '1月', jihuajine }, { kemu: '' }])

test.each<[string, sent: FormField, saved: FormField, boolean]>([
  ['a plan, numbered by the server', plan('5'), plan(5, { id: '7' }), true],
  ['a plan of another amount', plan('5'), plan('6'), false],
  ['a text that the page draws', drawn('<p>停水</p>'), drawn('<p>停水</p>'), true],
  ['another text', drawn('<p>停水</p>'), drawn('<p>停电</p>'), false],
  ['an amount, written in the server’s way', amount('2'), amount('2.00'), true],
  ['a longer amount', amount('2'), amount('20'), false],
  ['a day, written in the server’s way', day('2027-1-5'), day('2027-01-05'), true],
  ['another day', day('2027-1-5'), day('2027-01-15'), false],
  ['nothing but another field', amount('2'), people(), false],
])('a saved record that holds %s is the new one: %4$s', (_, sent, saved, isKnown) =>
  expect(holdsAll([saved], [sent])).toBe(isKnown),
)
