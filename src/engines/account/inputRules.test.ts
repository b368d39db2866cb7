import { expect, test } from 'vitest'
import { passwordFault } from './inputRules'

test.each([
  ['Abc1234', '密码长度不可少于8位'],
  ['abcd1234', '密码应该包含大小写字母和数字'],
  ['ABCD1234', '密码应该包含大小写字母和数字'],
  ['Abcdefgh', '密码应该包含大小写字母和数字'],
  ['Abcd1234Abcd12345', '密码应该包含大小写字母和数字'],
  ['Abc 12#工', undefined],
  ['Abcd1234Abcd1234', undefined],
])('the password %j: %s', (password, fault) => {
  expect(passwordFault(password)).toBe(fault)
})
