import { expect, test } from 'vitest'
import type { FormField, ListRow } from '@/server'
import { comparisonFields } from './comparisonFields'
import { field, file, HANGZHOU, list } from './samples'

const otherDistrict = [...HANGZHOU.slice(0, 2), { name: '西湖区', code: '330106' }, '路']
const plan = (jihuajine: number) => [
  { kemu: '一月', jihuajine },
  { kemu: '二月', jihuajine: 1 },
]

const receivers = (...people: [user_id: string, username: string][]): FormField => ({
  ...field('slot', 'f'),
  element: 'Jieshouren',
  value: people.map(([user_id, username]) => ({ user_id, username })),
})

test.each<[FormField, unknown, object | undefined]>([
  [field('Textbox', 'f', { value: 5 }), '5', undefined],
  [field('Textbox', 'f', { value: null }), '新', { oldVal: '', value: '新', elType: false }],
  [field('Textbox', 'f', { status: 0 }), '新', undefined],
  [field('Textbox', 'f', { isHidden: true }), '新', undefined],
  [field('Money', 'f'), '0', undefined],
  [field('Money', 'f', { value: '300.30' }), 300.3, undefined],
  [field('Money', 'f', { value: '300.30' }), 0.3, { oldVal: '300.30', value: '0.30' }],
  [field('Num', 'f', { value: 0 }), '2.00', { oldVal: 0, value: '2.00' }],
  [field('Num', 'f', { value: '5' }), '5.00', undefined],
  [field('Num', 'yinhangzhanghao', { value: '0622' }), '622', { oldVal: '0622', value: '622' }],
  [field('Switch', 'f', { value: '1' }), true, undefined],
  [field('Switch', 'f', { value: '0' }), true, { oldVal: '否', value: '是' }],
  [
    field('Choice', 'f', { type: 'multiple', value: ['甲', '乙'] }),
    ['乙', '甲'],
    { oldVal: '甲,乙', value: '乙,甲' },
  ],
  [field('Site', 'f', { value: [...HANGZHOU, '路'] }), otherDistrict, { value: otherDistrict }],
  [field('Site', 'f', { value: ['', '', '', ''] }), [{}, {}, {}, ''], undefined],
  [
    field('File', 'f', { value: [file('1'), file('2')] }),
    [file('2'), file('3')],
    { dels: [{ id: '1' }], adds: [{ id: '3' }] },
  ],
  [field('slot', 'datePlan', { value: plan(5) }), plan(6), { value: '一月计划金额：6；二月计划金额：1' }],
  [receivers(['7', '赵']), [{ workNo: '7', userName: '赵刚' }], undefined],
  [receivers(['7', '赵'], ['8', '钱']), [{ user_id: '7', username: '赵' }], { oldVal: '赵,钱', value: '赵' }],
  [receivers(['7', '赵']), [{ user_id: '9', username: '赵' }], { oldVal: '赵', value: '赵' }],
  [receivers(['7', '赵']), [], { oldVal: '赵', value: [] }],
  [field('slot', 'other', { value: plan(5) }), plan(6), undefined],
])('%j changed to %j is logged as %j', (loaded, value, change) => {
  expect(comparisonFields([loaded], [{ ...loaded, value } as FormField])).toMatchObject(
    change ? [change] : [],
  )
})

test('rows are matched by their ids, and keep the number that they were loaded with', () => {
  const header = [field('Num', 'a'), field('Textbox', 'b')]
  const loaded = list('t', header, [
    { id: '1', a: '1' },
    { id: '2', a: '' },
    { id: '3', a: '', x: 1 },
    { id: '4', a: 800, b: null },
  ])
  const edited = list('t', header, [
    { id: '2', a: '0' },
    { id: '3', a: '0.5', x: 2 },
    { id: '4', a: '800.00', b: '' },
    { pk_id: '', a: '9' },
  ])
  expect(comparisonFields([loaded], [edited])).toMatchObject([
    {
      dels: [{ id: '1' }],
      adds: [{ a: '9' }],
      edits: [{ index: 3, value: [{ type: 'Num', field_sign: 'a', id: '3', oldVal: '', value: '0.5' }] }],
    },
  ])
})

test('a new row is an addition, though there is one like it', () => {
  const withRows = (...rows: ListRow[]) => [list('t', [field('Num', 'a')], rows)]
  expect(comparisonFields(withRows({ a: '9' }), withRows({ a: '9' }, { a: '9' }))).toMatchObject([
    { adds: [{ a: '9' }] },
  ])
})
