// Stands in for the payment providers. Only they, and an order that has come to cost nothing, make it paid.
import { randomUUID } from 'node:crypto'
import type { PaymentForm } from '@/server/types'
import { Refusal, administrator, oneOf, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { findGood, yuan } from './catalogue.ts'
import { addOrder, dueOf, isOpen, openOrder, orderNumber, packageItem, settle } from './orders.ts'
import type { Order } from './world.ts'

function collect(call: Call, order: Order, payType: PaymentForm['pay_type']): string {
  const code = randomUUID()
  call.world.payments.set(code, { orderId: order.id, cents: dueOf(call.world, order), payType })
  return `${call.origin}/service/pay/${code}`
}

/** The address at which the order is paid; nothing if its coupons have paid it. */
function startPayment(call: Call): string {
  const order = openOrder(call)
  const payType = oneOf(call, 'pay_type', ['wechat', 'alipay'])
  if (dueOf(call.world, order) > 0) return collect(call, order, payType)
  settle(call.world, order, payType)
  return ''
}

export function findPayment(world: World, code: string) {
  const payment = world.payments.get(code)
  const order = world.orders.find(({ id }) => id === payment?.orderId)
  if (!payment || !order) throw new Refusal('付款码不存在')
  return { ...payment, order, amount: yuan(payment.cents) }
}

export function pay(world: World, code: string): void {
  const { order, cents, payType } = findPayment(world, code)
  if (order.state === 'paid') throw new Refusal('该订单已支付，请勿重复付款')
  if (!isOpen(world, order)) throw new Refusal('订单已关闭')
  if (dueOf(world, order) !== cents) throw new Refusal('订单金额已变化，请重新发起付款')
  settle(world, order, payType)
}

export const paymentAnswers: Answers = {
  'POST /api/pay/scan': (call) => ({ data: { pay_code: startPayment(call) } }),

  /** What the provider's own app needs. It reports the payment to `notify_url`. */
  'POST /api/pay/payment'(call) {
    const notify_url = startPayment(call)
    if (!notify_url) return {}
    const order = openOrder(call)
    return { data: { notify_url, out_trade_no: orderNumber(order), total_fee: dueOf(call.world, order) } }
  },

  /** DingTalk's marketplace sells the smallest package of a good. */
  'POST /api/order/iap_sku_url'(call) {
    const { companyId } = administrator(call)
    oneOf(call, 'type', ['h5_ding'])
    oneOf(call, 'company_id', [companyId])
    const code = String(call.fields.package_code)
    const good = findGood(code.replace('DT_GOODS_', ''))
    const item = packageItem(call.world, companyId, good.id, good.packages[0]?.id ?? '')
    return { data: collect(call, addOrder(call.world, companyId, [item]), 'alipay') }
  },
}
