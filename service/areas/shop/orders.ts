// Orders, what their coupons take off, and what a company gets for its money.
import type { CouponRecord, OrderPage, ServiceOrder, ServiceOrderItem } from '@/server/types'
import { MINUTE, SECOND, dateText } from '../../../src/lib/time.ts'
import { administrator, objects, paged, Refusal, signedInUser, text } from '../../call.ts'
import type { Answers, Call } from '../../call.ts'
import { dateTimeText, nextId, type World } from '../../world.ts'
import { findGood, SCALES, yuan } from './catalogue.ts'
import { isRunning, soldPackage, upgradesOf } from './goods.ts'
import { holdingOf, type Coupon, type Order, type OrderItem } from './world.ts'

const WINDOW = 30 * MINUTE

export const isOpen = ({ now }: World, { state, createdAt }: Order) =>
  state === 'unpaid' && now() < createdAt + WINDOW

/** Whether a coupon could lower this item's price, if it is not taken. */
export function suits(
  world: World,
  { ticket, isUsed, endsAt }: Coupon,
  item: OrderItem,
  order: Order,
): boolean {
  const { gift_type, deduct_full, use_rule, use_scope } = ticket
  if (isUsed || endsAt <= world.now() || (gift_type !== 1 && gift_type !== 2)) return false
  const isRenewal = isRunning(world, holdingOf(world, order.companyId, { id: item.goodId }))
  if ((use_rule === 2 && isRenewal) || (use_rule === 3 && !isRenewal)) return false
  if (use_scope && use_scope !== 1 && use_scope !== (item.serveType === 2 ? 3 : 2)) return false
  return item.cents >= Number(deduct_full ?? 0) * 100
}

export function couponRecord({ id, endsAt, ticket }: Coupon, isChosen = false): CouponRecord {
  return { id, ticket, expire_time: dateText(endsAt), ticket_status: isChosen ? 2 : 1 }
}

function discounted({ coupons }: World, { cents, couponId }: OrderItem): number {
  const ticket = coupons.find(({ id }) => id === couponId)?.ticket
  if (!ticket) return cents
  const value = Number(ticket.deduct_value)
  if (ticket.gift_type === 1) return Math.max(cents - Math.round(value * 100), 0)
  return Math.floor((cents * (value > 10 ? value : value * 10) + 50) / 100)
}

export const dueOf = (world: World, { items }: Order) =>
  items.reduce((sum, item) => sum + discounted(world, item), 0)

function itemRecord(world: World, userId: string, order: Order, item: OrderItem): ServiceOrderItem {
  const offered = world.coupons.filter(
    (coupon) =>
      coupon.id === item.couponId ||
      (isOpen(world, order) && coupon.userId === userId && suits(world, coupon, item, order)),
  )
  return {
    id: item.id,
    serve_name: findGood(item.goodId).name,
    serve_type: item.serveType,
    packages_id: item.packageId,
    packages_price: yuan(item.cents),
    duration: item.duration,
    unit: item.unit,
    scale: SCALES.find(({ id }) => id === item.scaleId),
    end_time: item.endsAt ? Math.floor(item.endsAt / SECOND) : '',
    coupon: offered.map((coupon) => couponRecord(coupon, coupon.id === item.couponId)),
  }
}

const PAY_STATUS = { unpaid: 1, paid: 2, refunded: 3, cancelled: 4 }

export function orderNumber({ id, createdAt }: Order): string {
  return `QS${dateText(createdAt).replaceAll('-', '')}${id.padStart(6, '0')}`
}

function orderRecord(world: World, userId: string, order: Order): ServiceOrder {
  const invoice = world.serviceInvoices.find(({ request }) => request.order_ids.includes(orderNumber(order)))
  const names = order.items.map(({ goodId }) => findGood(goodId).name)
  return {
    id: order.id,
    order_no: orderNumber(order),
    subject: names.join('、'),
    pay_status: PAY_STATUS[order.state],
    installed: isOpen(world, order) ? 1 : 0,
    create_time: dateTimeText(order.createdAt),
    expires: WINDOW,
    price: yuan(order.items.reduce((sum, { cents }) => sum + cents, 0)),
    pay_price: order.state === 'unpaid' ? '0.00' : yuan(dueOf(world, order)),
    pay_type: order.payType ?? '',
    invoice_log_id: invoice?.id ?? '',
    invoice: invoice && { status: invoice.status },
    items: order.items.map((item) => itemRecord(world, userId, order, item)),
  }
}

export function addOrder(
  world: World,
  companyId: string,
  items: Omit<OrderItem, 'id'>[],
  own: Partial<Order> = {},
) {
  const order: Order = {
    id: nextId(world),
    companyId,
    createdAt: world.now(),
    state: 'unpaid',
    items: items.map((item) => ({ ...item, id: nextId(world) })),
    ...own,
  }
  world.orders.unshift(order)
  return order
}

export function packageItem(world: World, companyId: string, goodId: string, packageId: string) {
  const good = findGood(goodId)
  const { cents, duration, unit, scale } = soldPackage(world, companyId, good, packageId)
  return { goodId, serveType: good.type, packageId, duration, unit, scaleId: scale?.id, cents }
}

const laterBy = (time: number, months: number) => new Date(time).setMonth(new Date(time).getMonth() + months)

/** The company's other open orders for the same solutions. Their prices were for the size and time before this one. */
function closeOutdated(world: World, { companyId, items }: Order): void {
  const solutions = items.filter(({ serveType }) => serveType !== 2).map(({ goodId }) => goodId)
  for (const other of world.orders)
    if (
      other.companyId === companyId &&
      isOpen(world, other) &&
      other.items.some(({ goodId }) => solutions.includes(goodId))
    )
      other.state = 'cancelled'
}

/** A paid order uses up its coupons, and the company has what it bought. */
export function settle(world: World, order: Order, payType?: Order['payType']): void {
  Object.assign(order, { state: 'paid', payType })
  closeOutdated(world, order)
  for (const item of order.items) {
    const { goodId, serveType, scaleId, duration, couponId } = item
    const holding = holdingOf(world, order.companyId, { id: goodId })
    if (serveType === 2) holding.quantity = (holding.quantity ?? 0) + duration
    else holding.scaleId = scaleId
    if (serveType === 1)
      item.endsAt = holding.endsAt = laterBy(Math.max(holding.endsAt ?? 0, world.now()), duration)
    const coupon = world.coupons.find(({ id }) => id === couponId)
    if (coupon) coupon.isUsed = true
  }
}

function ownOrder(call: Call): Order {
  const { companyId } = administrator(call)
  const id = text(call, 'order_id')
  const order = call.world.orders.find((held) => held.id === id && held.companyId === companyId)
  if (!order) throw new Refusal('订单不存在')
  return order
}

/** One that can still be changed and paid. */
export function openOrder(call: Call): Order {
  const order = ownOrder(call)
  if (order.state === 'paid') throw new Refusal('该订单已支付，请勿重复付款')
  if (!isOpen(call.world, order)) throw new Refusal('该订单已关闭，请重新下单')
  return order
}

const answerWith = (call: Call, order: Order) => ({
  data: orderRecord(call.world, signedInUser(call).id, order),
})

export const orderAnswers: Answers = {
  'POST /api/order/create'(call) {
    const { companyId } = administrator(call)
    const items = objects(call, 'params').map((row) =>
      packageItem(call.world, companyId, text(row, 'serve_id'), text(row, 'pack_id')),
    )
    if (items.length === 0) throw new Refusal('请选择要购买的套餐')
    if (new Set(items.map(({ goodId }) => goodId)).size < items.length)
      throw new Refusal('同一商品不能重复下单')
    return answerWith(call, addOrder(call.world, companyId, items))
  },

  'POST /api/order/upgradePackage'(call) {
    const { companyId } = administrator(call)
    const good = findGood(text(call, 'solution_id'))
    const scaleId = text(call, 'scale_id')
    const upgrade = upgradesOf(call.world, companyId, good).find(({ scale }) => scale.id === scaleId)
    if (!upgrade) throw new Refusal('贵企业无需升级到该规模')
    const item = {
      goodId: good.id,
      serveType: 3,
      packageId: `${good.id}-${scaleId}`,
      scaleId,
      endsAt: holdingOf(call.world, companyId, good).endsAt,
      cents: upgrade.cents,
    } as const
    return answerWith(call, addOrder(call.world, companyId, [{ ...item, duration: 1, unit: '次' }]))
  },

  'GET /api/order/detail': (call) => answerWith(call, ownOrder(call)),

  'GET /api/order/non_pay_order'(call) {
    const { world } = call
    const { companyId, userId } = administrator(call)
    const open = world.orders.filter((order) => order.companyId === companyId && isOpen(world, order))
    return { data: open.map((order) => orderRecord(world, userId, order)) }
  },

  'GET /api/order/record'(call) {
    const { world } = call
    const { companyId, userId } = administrator(call)
    const { list, ...page } = paged(
      call,
      world.orders.filter((order) => order.companyId === companyId),
    )
    const data: OrderPage = {
      ...page,
      expires: WINDOW,
      list: list.map((order) => orderRecord(world, userId, order)),
    }
    return { data }
  },

  'POST /api/order/cancelOrder'(call) {
    openOrder(call).state = 'cancelled'
    return { msg: '订单已取消' }
  },

  /** What the phone shows must be what is paid. */
  'POST /api/order/validCoupon'(call) {
    const { world } = call
    const order = openOrder(call)
    const sent = new Map(objects(call, 'items').map((item) => [text(item, 'id'), item.fields.coupon_id]))
    for (const item of order.items) {
      if (!sent.has(item.id) || sent.get(item.id) !== item.couponId)
        throw new Refusal('优惠券已变化，请重新选择')
      const coupon = world.coupons.find(({ id }) => id === item.couponId)
      if (coupon && !suits(world, coupon, item, order)) throw new Refusal('优惠券已失效，请重新选择')
    }
    return {}
  },

  'POST /api/mem_ticket/clock_ticket'(call) {
    const { world } = call
    const user = signedInUser(call)
    const order = openOrder(call)
    const packageId = text(call, 'pack_id')
    const item = order.items.find((held) => held.packageId === packageId)
    if (!item) throw new Refusal('订单中没有该套餐')
    if (call.fields.id === undefined) {
      item.couponId = undefined
      return {}
    }
    const id = text(call, 'id')
    const coupon = world.coupons.find((held) => held.id === id && held.userId === user.id)
    if (!coupon || !suits(world, coupon, item, order)) throw new Refusal('该优惠券不能用于此商品')
    // It counts for one item, and the newest choice takes it from an order that somebody may have given up.
    for (const held of world.orders.filter((other) => isOpen(world, other)).flatMap(({ items }) => items))
      if (held.couponId === id) held.couponId = undefined
    item.couponId = id
    return {}
  },
}
