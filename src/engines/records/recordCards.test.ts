import { expect, test } from 'vitest'
import { field } from '@/engines/forms/model/samples'
import { headerTitle, placeOfMenu, titleVice } from './recordCards'

const ids = { id: '1', ca_id: '1' }

test.each([
  [{ b: '乙' }, '至 乙'],
  [{ a: 0 }, '至'],
  [{ a: [{ name: '张三' }], b: 2 }, '张三 至 2'],
])('the title of %j is %s', (record, title) => {
  expect(headerTitle({ ...ids, ...record }, { head: { field_main_title: '#a# 至  #b#' } })).toBe(title)
})

test.each([
  [{ a: 5, b: [{ name: '张三' }, {}, { name: '李四' }] }, ['金额：5元', ' 张三 李四']],
  [{ a: '9'.repeat(26) }, [`金额：${'9'.repeat(26)}元`, '']],
  [{ a: '9'.repeat(27) }, [`金额：${'9'.repeat(27)}...`, '']],
])('the lines of %j are %j', (record, lines) => {
  const head = { field_vice_title: '#a# 和 #b#', field_vice_show: '金额：#a#' }
  const config = { head, field: { a: field('Num', 'a', { suffix: '元' }) } }
  expect(titleVice({ ...ids, ...record }, config, 'vice')).toEqual(lines)
})

test.each([
  ['102500000.00', '合同：￥102,500,000.00'],
  ['面议', '合同：面议'],
  ['', '合同：'],
])('the amount %j of an own application reads %j', (a, line) => {
  const head = { field_vice_title: '#a#', field_vice_show: '合同：#a#' }
  expect(titleVice({ ...ids, a }, { head, amounts: ['a'] }, 'vice')).toEqual([line])
})

test.each([
  [660, { x: 240, y: 500 }],
  [460, { x: 240, y: 516 }],
])('the menu of a button at %i opens at %j', (top, place) => {
  expect(placeOfMenu({ left: 300, top, width: 60, height: 40 }, 800)).toEqual(place)
})
