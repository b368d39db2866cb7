import { expect, test } from 'vitest'
import type { CouponRecord, ServiceOrderItem } from '@/server'
import { amountToPay, cartTotal, couponsFor, itemPrice, markChosen, timeLeft, totalDeduction } from './prices'

const coupon = (gift_type: number, deduct_value: number | string, ticket_status = 2): CouponRecord => ({
  id: '1',
  ticket_status,
  expire_time: '',
  ticket: { gift_type, deduct_value },
})

// prettier-ignore
test.each([
  ['without coupons', '1999.90', undefined, 1999.9],
  ['cash', '1999.90', [coupon(1, '200.10')], 1799.8],
  ['more cash than it costs', 99, [coupon(1, 100)], 0],
  ['8折', '1999.90', [coupon(2, 8)], 1599.92],
  ['85折', 1999.9, [coupon(2, '85')], 1699.92],
  ['half a cent, which is rounded up', '0.15', [coupon(2, 7)], 0.11],
  ['10折', '50.00', [coupon(2, 10)], 50],
  ['only the chosen one of two', 300, [coupon(1, 250, 1), coupon(1, 30)], 270],
  ['none that is chosen', 300, [coupon(1, 250, 1)], 300],
] as const)('an item with %s', (_case, packages_price, coupons, price) => {
  const item = { packages_price, coupon: coupons && [...coupons] }
  expect(itemPrice(item)).toBe(price)
  expect(amountToPay({ price: packages_price, items: [item] })).toBe(price)
})

test('what the items are short of is off the order', () => {
  const items = [
    { packages_price: '0.10', coupon: [] },
    { packages_price: '1999.90', coupon: [coupon(2, 8)] },
    { packages_price: '0.20', coupon: [coupon(1, 5)] },
  ]
  expect(totalDeduction({ items })).toBe(400.18)
  expect(amountToPay({ price: '2000.20', items })).toBe(1600.02)
})

test('a coupon is offered for one item at a time', () => {
  const item = (id: string) => ({ id, coupon: ['a', 'b'].map((own) => ({ ...coupon(1, 5, 1), id: own })) })
  const items = [item('1'), item('2')] as unknown as ServiceOrderItem[]
  const offered = () => items.map((entry) => couponsFor(entry, { items }).map(({ id }) => id))
  markChosen(items[0]?.coupon, 'a')
  expect(offered()).toEqual([['a', 'b'], ['b']])
  markChosen(items[0]?.coupon)
  expect(offered()[1]).toEqual(['a', 'b'])
})

test('a cart adds up to the cent', () => {
  const rows = ['0.10', '0.20', 1999.9].map((price) => ({ package: { price } }))
  expect(cartTotal(rows)).toBe(2000.2)
})

test.each([
  ['2026-05-20 10:00:00', 1],
  ['2026-05-20 09:59:59', 0],
])('an order of %s can be paid for another %i ms', (create_time, left) => {
  const now = new Date('2026/05/20 10:29:59').getTime() + 999
  expect(timeLeft({ create_time, expires: 1_800_000 }, now)).toBe(left)
})
