import { expect, test } from 'vitest'
import type { FormField } from '@/server'
import { field, file, HANGZHOU, list } from './samples'
import { findFault, transformSubmitData } from './submit'

const required = { isRequired: '1' }
const inRow = (column: FormField, cell: unknown) => list('表', [column], [{ [column.field_sign]: cell }])

test.each<[FormField, string | undefined]>([
  [field('Textbox', '名', required), '名不能为空！'],
  [field('Textbox', '名', { ...required, value: '0' }), undefined],
  [field('Num', '数', { ...required, value: 0 }), '数不能为空！'],
  [field('Money', '额', { ...required, value: '0' }), '额不能为空！'],
  [field('Money', '额', { ...required, value: '0.00' }), undefined],
  [field('Money', '税额', { ...required, value: '0' }), undefined],
  [field('Num', '税率', { ...required, value: 0 }), undefined],
  [field('Money', '税额', required), '税额不能为空！'],
  [field('Choice', '选', { ...required, type: 'multiple', value: [] }), '选不能为空！'],
  [field('Description', '须知', required), undefined],
  [field('Img', '图例', required), undefined],
  [field('Switch', '夜间加班', { ...required, value: false }), undefined],
  [field('File', '件', { ...required, value: [null] }), '件不能为空！'],
  [field('Site', '址', { ...required, value: [...HANGZHOU, ''] }), '址和详细地址不能为空！'],
  [field('Site', '址', { ...required, showDetail: false, value: HANGZHOU }), undefined],
  [field('Site', '址', { ...required, showDetail: false, value: [{}, {}, {}, '路'] }), '址不能为空！'],
  [field('Textbox', '话', { baseRules: 'phone', value: '139' }), '请正确输入【话】（例：135xxxxxxxx）'],
  [field('Textbox', '话', { baseRules: 'phone' }), undefined],
  [field('Textbox', '话', { baseRules: 'unknown', value: '139' }), undefined],
  [field('Money', '额', { value: '1e5' }), '请正确输入【额】'],
  [field('Money', '额', { value: '￥1,200。5元' }), undefined],
  [field('Money', '额', { value: '面议', status: '0' }), undefined],
  [field('Num', 'yinhangzhanghao', { value: '6222-0212' }), undefined],
  [list('表', [], [], required), '表不能为空！'],
  [list('表', [field('Textbox', '列', required)], [{ 列: '' }], { isHidden: true }), undefined],
  [inRow(field('Num', '列', required), 0), '列不能为空！'],
  [inRow(field('Num', '列', required), undefined), undefined],
  [inRow(field('Num', '列'), '--5'), '请正确输入【列】'],
  [inRow(field('Site', '列', required), ''), '列和详细地址不能为空！'],
])('%j is answered with %s', (checked, message) => expect(findFault([checked])?.message).toBe(message))

test('a save carries each kind in its own shape, and a kind that nobody knows unchanged', () => {
  const columns = [field('Money', 'a', { is_total: '1' }), field('Money', 'b', { is_total: '0' })]
  const fields = [
    field('Caption', 'caption'),
    field('Money', 'money'),
    field('File', 'files', { value: [file('1'), null, file('2')] }),
    field('Choice', 'labels', { type: 'multiple', value: ['甲', '乙'] }),
    field('Textbox', 'serial', { isAutomatic: true }),
    field('Site', 'site', { isAutomatic: true, value: HANGZHOU }),
    {
      ...field('slot', 'new', { value: { x: [1] } }),
      element: 'Signature',
      type: 'multiple',
    } as unknown as FormField,
    list('cards', columns, [{ id: '5', pk_id: '5', a: '0.1', up: true, action: false }, { a: '0.2' }], {
      pattern: '1',
    }),
  ]
  expect(transformSubmitData(fields).map(({ id, element, field_sign, ...content }) => content)).toEqual([
    {},
    { value: '0' },
    { value: ['1', '2'] },
    { value: '甲,乙' },
    { value: '', isAutomatic: true },
    { value: HANGZHOU },
    { value: { x: [1] } },
    {
      listData: {
        header: columns,
        rowData: [{ id: '5', pk_id: '5', a: '0.1' }, { a: '0.2' }],
        summation: { a: { id: 'a', title: 'a', text: 0.3 } },
      },
    },
  ])
})
