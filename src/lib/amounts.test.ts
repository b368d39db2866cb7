import { expect, test } from 'vitest'
import {
  amountToEdit,
  finishedAmount,
  inCapitals,
  numberToChinese,
  sumOfAmounts,
  underNumberRule,
} from './amounts'

test.each([
  ['', '0'],
  ['7', '7.00'],
  ['3.005', '3.01'],
  ['1.005', '1.01'],
  ['-0.001', '0.00'],
  ['.5', '0.50'],
  ['12.', '12.00'],
  ['￥ 1, 200。5 元\n', '1200.50'],
  ['\u202d1200\u202c', '1200.00'],
  ['１２', '12.00'],
  ['12,5', '12.50'],
  ['0,125', '0.13'],
  ['12,500', '12500.00'],
  ...['abc', '--5', '1e5', '1.2.3', '1,2,3', '5万', '.', '+', '500 \t600', '￥500 ￥600'].map((text) => [
    text,
    text,
  ]),
  ['6222021234567890123', '6222021234567890123.00'],
])('the typed amount %j is left as %s', (typed, left) => expect(finishedAmount(typed)).toBe(left))

test.each([
  [0, ''],
  ['0.00', ''],
  ['3.00', '3'],
  ['12.50', '12.5'],
  ['0.05', '0.05'],
  ['100', '100'],
  ['12.345', '12.345'],
])('the amount %j is entered as "%s"', (held, text) => expect(amountToEdit(held)).toBe(text))

test.each([
  ['-3', 'noNegative', '3'],
  ['1.', 'noNegative', '1.'],
  ['.', 'noNegative', '.'],
  ['。', 'noNegative', '。'],
  ['-', 'noNegative', ''],
  ['abc', 'noNegative', ''],
  ['139', 'phone', '139'],
  ['-3', 'unknown', '-3'],
])('%j under the rule %s stays as %j', (typed, rule, left) => expect(underNumberRule(typed, rule)).toBe(left))

test.each([
  ['1200.00', '壹仟贰佰元整'],
  ['100000001.05', '壹亿零壹元零伍分'],
  ['0.295', '叁角'],
])('%s in capitals is %s', (amount, text) => expect(inCapitals(amount)).toBe(text))

test.each([
  [['0.1', 0.2], 0.3],
  [['1.5', '', undefined, 2, '5万'], 3.5],
  [['9007199254740993', '0.01'], '9007199254740993.01'],
])('the amounts %j sum up to %j', (amounts, sum) => expect(sumOfAmounts(amounts)).toBe(sum))

test.each([
  [0, '零'],
  [15, '一十五'],
  [1001, '一千零一'],
  [1010, '一千零一十'],
  [20_000, '二万'],
  [10_005, '一万零五'],
  [10_000_001, '一千万零一'],
  [100_000_001, '一亿零一'],
])('%i is %s', (value, text) => {
  expect(numberToChinese(value)).toBe(text)
})
