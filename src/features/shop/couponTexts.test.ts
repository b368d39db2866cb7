import { expect, test } from 'vitest'
import { couponFace, scopeText } from './couponTexts'

// prettier-ignore
test.each([
  [{ gift_type: 2, deduct_full: 100, deduct_value: 8, use_rule: 3 }, { value: '8折', terms: '满 100 可用', info: '仅续费可用' }],
  [{ gift_type: 3, gift_name: '背心', deduct_value: 39, use_rule: 2 }, { value: '背心', info: '价值 39 元' }],
  [{ gift_type: 6, gift_nature: 1, deduct_value: 200 }, { value: '短信套餐', terms: '200 条', info: '不限' }],
  [{ gift_type: 6, gift_nature: 3, deduct_value: 50 }, { value: '身份证识别', terms: '50 次' }],
  [{ gift_type: 6, gift_nature: 9, deduct_value: 5 }, { value: '', terms: '5 次' }],
  [{ gift_type: 7, use_rule: 2 }, { kind: '', value: '', info: '仅购买可用' }],
])('the card of %o', (ticket, face) => {
  expect(couponFace(ticket)).toMatchObject(face)
})

test.each([
  [1, 2, '解决方案'],
  [1, 9, ''],
  [1, undefined, ''],
  [6, 2, ''],
])('a coupon of kind %i and scope %s', (gift_type, use_scope, text) => {
  const config = { gift_nature: [], gift_type: [], use_rule: [], use_scope: [{ id: 2, title: '解决方案' }] }
  const coupon = { id: '1', ticket_status: 1, expire_time: '', ticket: { gift_type, use_scope } }
  expect(scopeText(coupon, config)).toBe(text)
  expect(scopeText(coupon)).toBe('')
})
