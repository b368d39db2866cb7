import { expect, test, vi } from 'vitest'
import { field } from '../model/samples'
import { repetitionIn } from '../model/tables'
import { newFields } from '../model/makeFields'
import { cardFields, matchShareAndSubtotal } from './cards'

test.each([
  ['800', 'zhanhetongbili', '15', ['15', '120.00']],
  ['800', 'xiaoji', '200', ['25.00', '200']],
  ['100.5', 'zhanhetongbili', '1', ['1', '1.01']],
  ['', 'xiaoji', '200', ['', '200']],
])('under a contract of %j, %s at %s gives %j', (contract, sign, value, values) => {
  const fields = ['zhanhetongbili', 'xiaoji'].map((name) =>
    field('Num', name, name === sign ? { value } : {}),
  )
  matchShareAndSubtotal(field('Num', sign, { value }), fields, contract)
  expect(fields.map((held) => held.value)).toEqual(values)
})

test.each([
  ['甲', '【科目】不能重复添加，请重试'],
  ['乙', undefined],
  ['', undefined],
])('%j in a unique column is answered with %s', (cell, message) => {
  const column = field('Choice', '科目', { type: 'single', isDict: true, isOnly: true })
  expect(repetitionIn({ 科目: cell }, [{ 科目: '甲' }, { 科目: '' }], [column])).toBe(message)
})

test.each([
  ['a new card starts with the defaults', undefined, ['2026-03-05', 'source_username', '合格']],
  ['a saved one shows nothing that nobody has entered', { 日期: null }, ['', undefined, '']],
])('%s', (_, row, expected) => {
  vi.setSystemTime(new Date('2026-03-05T09:07:00+08:00'))
  const columns = [
    field('Data', '日期', { dataType: 'date', defaultTime: true }),
    field('Textbox', '验收人', { fromId: 'source_username' }),
    field('Choice', '结论', { type: 'single', value: '合格' }),
  ]
  const [date, person, choice] = newFields(cardFields(columns, row), row)
  expect([date?.value, person?.fromId, choice?.value]).toEqual(expected)
})
