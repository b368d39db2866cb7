// How a coupon's terms are worded on its card.
import type { CouponConfig, CouponRecord, CouponTicket } from '@/server'

interface CouponFace {
  kind: string
  value: string
  /** Beside the value. */
  terms?: string
  info: string
  color: 'gold' | 'red' | 'blue' | 'green'
}

const ALLOWANCES: Partial<Record<number, string>> = {
  1: '短信套餐',
  2: '发票识别',
  3: '身份证识别',
  4: '银行回单识别',
}
const RULES: Partial<Record<number, string>> = { 2: '仅购买可用', 3: '仅续费可用' }

/** Only cash and discount coupons lower the price of an order. */
export const isForOrders = ({ gift_type }: CouponTicket) => gift_type === 1 || gift_type === 2

export function couponFace(ticket: CouponTicket): CouponFace {
  const {
    gift_type,
    gift_nature = 0,
    gift_name = '',
    deduct_full = 0,
    deduct_value = 0,
    use_rule = 0,
  } = ticket
  const info = RULES[use_rule] ?? '不限'
  const terms = `满 ${deduct_full} 可用`
  switch (gift_type) {
    case 1:
      return { kind: '现金券', value: `¥${deduct_value}`, terms, info, color: 'gold' }
    case 2:
      return { kind: '折扣券', value: `${deduct_value}折`, terms, info, color: 'red' }
    case 3:
      return { kind: '实物礼品', value: gift_name, info: `价值 ${deduct_value} 元`, color: 'blue' }
    case 4:
      return { kind: '充值卡', value: gift_name, info, color: 'blue' }
    case 5:
      return { kind: '购物卡', value: gift_name, info, color: 'blue' }
    case 6: {
      const count = `${deduct_value} ${gift_nature === 1 ? '条' : '次'}`
      return { kind: '增值服务', value: ALLOWANCES[gift_nature] ?? '', terms: count, info, color: 'green' }
    }
    default:
      return { kind: '', value: '', info, color: 'gold' }
  }
}

/** Empty until the wording has been loaded. */
export function scopeText({ ticket }: CouponRecord, config?: CouponConfig): string {
  const scope = config?.use_scope.find(({ id }) => id === ticket.use_scope)
  return isForOrders(ticket) ? (scope?.title ?? '') : ''
}
