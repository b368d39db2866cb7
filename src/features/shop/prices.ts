// What things cost, and how long an order can be paid. Every page of the shop asks here.
import { DAY, decimalMath, isOn, SECOND, timeOf } from '@/lib'
import type { CouponRecord, CouponTicket, ServiceOrder, ServiceOrderItem, ServicePackage } from '@/server'

type PricedItem = Pick<ServiceOrderItem, 'packages_price' | 'coupon'>

const DISCOUNT = 2
const [FREE, CHOSEN] = [1, 2]

export const chosenCoupon = ({ coupon }: PricedItem) =>
  coupon?.find(({ ticket_status }) => ticket_status === CHOSEN)

/** Without an id, none of them is chosen. */
export function markChosen(coupons: ServiceOrderItem['coupon'], id?: string): void {
  for (const coupon of coupons ?? []) coupon.ticket_status = coupon.id === id ? CHOSEN : FREE
}

/** A coupon counts for one item only. So the coupons that are chosen for other items are left out. */
export function couponsFor(item: ServiceOrderItem, { items }: Pick<ServiceOrder, 'items'>): CouponRecord[] {
  const others = items.filter(({ id }) => id !== item.id)
  const taken = others.map((other) => chosenCoupon(other)?.id)
  return item.coupon?.filter(({ id }) => !taken.includes(id)) ?? []
}

/** The share that a discount leaves: 8 means 80 %, and 85 means 85 %. */
const shareLeft = ({ deduct_value }: CouponTicket) =>
  decimalMath.div(deduct_value, Number(deduct_value) > 10 ? 100 : 10)

export function itemPrice(item: PricedItem): number {
  const { packages_price: full } = item
  const ticket = chosenCoupon(item)?.ticket
  if (!ticket) return Number(full)
  if (ticket.gift_type === DISCOUNT) return decimalMath.mul(full, shareLeft(ticket), 2)
  return Math.max(decimalMath.sub(full, ticket.deduct_value), 0)
}

export const itemDeduction = (item: PricedItem) => decimalMath.sub(item.packages_price, itemPrice(item))

export const totalDeduction = ({ items }: { items: PricedItem[] }) =>
  decimalMath.sum(items.map(itemDeduction))

export const amountToPay = (order: { price: number | string; items: PricedItem[] }) =>
  decimalMath.sub(order.price, totalDeduction(order))

export const cartTotal = (rows: readonly { package: Pick<ServicePackage, 'price'> }[]) =>
  decimalMath.sum(rows.map((row) => row.package.price))

/** In ms, by this phone's clock; 0 when the time is up. */
export function timeLeft(
  { create_time, expires }: Pick<ServiceOrder, 'create_time' | 'expires'>,
  now: number,
) {
  return Math.max(timeOf(create_time) - (now - expires), 0)
}

/** Whether the time has been up for a moment, so that the server has noticed, too. This phone's clock may be wrong. */
export const isTimeToAsk = (order: Pick<ServiceOrder, 'create_time' | 'expires'>, now: number) =>
  timeLeft(order, now - 3 * SECOND) === 0

type OrderState = Pick<ServiceOrder, 'pay_status' | 'installed' | 'create_time' | 'expires'>

/** A server may leave it to the phones to close an old order. No wrong clock or time zone makes up two days. */
export const isLongOver = (order: Pick<ServiceOrder, 'create_time' | 'expires'>) =>
  timeLeft(order, Date.now() - 2 * DAY) === 0

/** Whether the order can still be paid. For the last two days, that is what the server says. */
export const isPayable = (order: OrderState) =>
  order.pay_status === 1 && isOn(order.installed) && !isLongOver(order)

const [PAID, REFUNDED] = [2, 3]

/** Nobody has paid it, and nobody can any more. */
export const isClosed = (order: OrderState) =>
  !isPayable(order) && ![PAID, REFUNDED].includes(order.pay_status)
