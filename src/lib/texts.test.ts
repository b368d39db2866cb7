import { expect, test } from 'vitest'
import {
  bankAccountFormatting,
  getParams,
  getReportSubTitle,
  initialsOf,
  isNewerVersion,
  plainNumber,
} from './texts'

test('a bank account is grouped in fours, without a blank at its end', () => {
  expect(bankAccountFormatting('6222020200112233445')).toBe('6222 0202 0011 2233 445')
  expect(bankAccountFormatting('62220202')).toBe('6222 0202')
})

test.each([
  ['+86 138 0000 0003', '13800000003'],
  ['\u202d0086-138-0000-0003\u202c', '13800000003'],
  ['１３８００００', '1380000'],
  ['010-1234 5678', '010-12345678'],
  ['110101 19900101 123X', '11010119900101123X'],
  ['86123456', '86123456'],
  ['-5', '-5'],
])('the pasted number %j is %s', (pasted, number) => expect(plainNumber(pasted)).toBe(number))

test('a rare character of a name stays whole', () => expect(initialsOf('张𬭎明')).toBe('𬭎明'))

test("a report's subtitle is made of its dates", () => {
  expect(getReportSubTitle('自2024/01/01至2024/03/31')).toBe('2024.01.01~2024.03.31')
  expect(getReportSubTitle()).toBe('')
})

test('getParams converts flags and numbers and decodes nothing', () => {
  expect(getParams('/a?n=12&&ok=true&empty=&bare&name=%E9%92%A2=x')).toStrictEqual({
    n: 12,
    ok: true,
    empty: 0,
    bare: undefined,
    name: '%E9%92%A2',
  })
})

test.each([
  ['1.10.0', '1.9.0', true],
  ['1.3.7', '1.3.6', true],
  ['2', '1.9.9', true],
  ['1.3.6.1', '1.3.6', true],
  ['1.3.6', '1.3.6.0', false],
  ['6.0.5', '10.0', false],
  ['', '1.0', false],
])('%s is newer than %s: %s', (version, than, isNewer) => {
  expect(isNewerVersion(version, than)).toBe(isNewer)
})
