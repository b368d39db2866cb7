import { expect, test } from 'vitest'
import { regexRuleFn } from './rules'

test.each([
  ['phone', ['13500000000', '19912345678'], ['12500000000', '1350000000', '135000000000', '13500000000\n']],
  [
    'idCard',
    ['11010119900131123X', '110101200002291234', '110101202402291234', '110101000229123'],
    [
      '110101190002291234',
      '110101202302291234',
      '110101199004311234',
      '110101199013011234',
      '110101990229123',
    ],
  ],
  ['Landline', ['010-12345678', '0571-1234567', '1234567'], ['10-12345678', '123456']],
  ['phoneOrLandline', ['13500000000', '010-12345678'], ['135000000001', 'x010-12345678']],
  ['email', ['li.lei_1@mail.example.cn'], ['li..lei@example.cn', 'li@example', '@example.cn']],
  ['noNegative', ['0', '+1.50'], ['-1', '1.', '1e3']],
])('the rule %s', (keyword, passing, failing) => {
  const passes = (value: string) => regexRuleFn(keyword)?.regex.test(value)
  expect([...passing, ...failing].filter(passes)).toEqual(passing)
})
