import type { CouponConfig, CouponPage, PlainCoupon } from '@/server/types'
import {
  administrator,
  oneOf,
  paged,
  signedInUser,
  text,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'
import { GOODS } from './catalogue.ts'
import { couponRecord, packageItem, suits } from './orders.ts'
import type { Coupon, Order } from './world.ts'

const wording = (titles: string[]) => titles.map((title, index) => ({ id: index + 1, title }))

const CONFIG: CouponConfig = {
  gift_nature: wording(['短信套餐', '发票识别', '身份证识别', '银行回单识别']),
  gift_type: wording(['现金券', '折扣券', '实物礼品', '充值卡', '购物卡', '增值服务']),
  use_rule: wording(['不限', '仅购买可用', '仅续费可用']),
  use_scope: wording(['全部商品', '解决方案', '增值服务']),
}

function ownCoupons({ world, ...call }: Call, state: 1 | 2 | 3): Coupon[] {
  const { id } = signedInUser({ world, ...call })
  const stateOf = ({ isUsed, endsAt }: Coupon) => (isUsed ? 2 : endsAt > world.now() ? 1 : 3)
  return world.coupons.filter((coupon) => coupon.userId === id && stateOf(coupon) === state)
}

export const couponAnswers: Answers = {
  'POST /api/activity/config'(call) {
    signedInUser(call)
    return { data: CONFIG }
  },

  'GET /api/mem_ticket/ticket'(call) {
    const coupons = ownCoupons(call, oneOf(call, 'type', [1, 2, 3]))
    const page_size = wholeNumber(call, 'page_size', 1)
    const { list, ...page } = paged(call, coupons, page_size)
    const data: CouponPage = {
      ...page,
      total: coupons.length,
      page_size,
      list: list.map((coupon) => couponRecord(coupon)),
    }
    return { data }
  },

  'GET /api/mem_ticket/pick_ticket'(call) {
    const { world } = call
    const { companyId } = administrator(call)
    const ids = text(call, 'pack_id').split(',')
    const order = { companyId } as Order
    const items = ids.map((packageId) => {
      const good = GOODS.find(({ packages }) => packages.some(({ id }) => id === packageId))
      return { id: '', ...packageItem(world, companyId, good?.id ?? '', packageId) }
    })
    const plain = (coupon: Coupon): PlainCoupon => {
      const { ticket, ...rest } = couponRecord(coupon)
      return { ...rest, ...ticket }
    }
    const isUsable = (coupon: Coupon) => items.some((item) => suits(world, coupon, item, order))
    const coupons = ownCoupons(call, 1)
    const usable = coupons.filter(isUsable).map(plain)
    return { data: { usable, disabled: coupons.filter((coupon) => !isUsable(coupon)).map(plain) } }
  },
}
