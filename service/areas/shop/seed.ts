import type { ActivityRecord, CouponTicket } from '@/server/types'
import { DAY, getLocalTime, SECOND } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { sendSystemMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { administratorsOf } from '../companies/world.ts'
import { sitePicture } from '../home/seed.ts'
import { addOrder, dueOf, orderNumber, packageItem } from './orders.ts'
import type { Order } from './world.ts'

// prettier-ignore
const COUPONS: [days: number, ticket: CouponTicket][] = [
  [30, { gift_type: 1, deduct_full: 50, deduct_value: '20.10', use_scope: 1, desc: '每个订单的每件商品限用一张。\n不可兑换现金。' }],
  [30, { gift_type: 2, deduct_full: 1000, deduct_value: 8, use_scope: 2, desc: '仅限购买或续费解决方案。' }],
  [15, { gift_type: 2, deduct_full: 0, deduct_value: 85, use_scope: 3, use_rule: 2, desc: '新开通增值服务专享。' }],
  [60, { gift_type: 1, deduct_full: 0, deduct_value: 100, use_scope: 3, use_rule: 3, desc: '老用户续费专享。' }],
  [20, { gift_type: 3, gift_name: '反光背心', deduct_value: 39, desc: '由客服联系寄送。' }],
  [20, { gift_type: 4, gift_name: '话费充值卡', desc: '凭卡密充值。' }],
  [20, { gift_type: 5, gift_name: '超市购物卡', desc: '全国门店通用。' }],
  [90, { gift_type: 6, gift_nature: 1, deduct_value: 200, desc: '到账后全企业共用。' }],
  [90, { gift_type: 6, gift_nature: 3, deduct_value: 50, desc: '到账后全企业共用。' }],
  [-3, { gift_type: 1, deduct_full: 500, deduct_value: 50, use_scope: 1, desc: '已过期。' }],
]

function seedActivities(world: World): void {
  const date = (days: number) => getLocalTime((world.now() + days * DAY) / SECOND)
  const activity = (
    title: string,
    from: number,
    to: number,
    own: Partial<ActivityRecord>,
  ): ActivityRecord => ({
    id: nextId(world),
    title,
    image_url: [],
    start_time: date(from),
    end_time: date(to),
    time_out: to < 0 ? 1 : from > 0 ? 2 : 0,
    custom_status: 0,
    custom_url: '/service/activity/safety?from=app',
    ...own,
  })
  world.activities.push(
    activity('年终续费，抽奖赢话费', -5, 20, { image_url: [{ url: sitePicture(28) }], custom_status: 1 }),
    activity('安全知识竞赛', -2, 12, { image_url: [{ url: sitePicture(166) }] }),
    activity('春季复工大礼包', 40, 70, { image_url: [{ url: sitePicture(218) }] }),
    activity('邀请同事，得短信套餐', -60, -10, {}),
  )
}

export function seedShop(world: World): void {
  const now = world.now()
  const { master, manager } = DEMO_PEOPLE
  const place = { companyId: QINGLING }
  world.holdings.push(
    { ...place, goodId: '71', scaleId: '2', endsAt: now + 12 * DAY },
    { ...place, goodId: '73', scaleId: '2', endsAt: now - 27 * DAY },
    { ...place, goodId: '81', quantity: 8 },
    { ...place, goodId: '82', quantity: 120 },
  )
  for (const { id: userId } of [master, manager, DEMO_PEOPLE.foreman]) {
    for (const [days, ticket] of COUPONS)
      world.coupons.push({ id: nextId(world), userId, endsAt: now + days * DAY, ticket: { ...ticket } })
  }
  const used = { gift_type: 1, deduct_full: 0, deduct_value: 2, use_scope: 1 }
  const coupon = { id: nextId(world), userId: master.id, endsAt: now + DAY, ticket: used }
  world.coupons.push(coupon)

  const title = {
    id: nextId(world),
    ...place,
    title_name: '青岭建设工程有限公司',
    tax_number: '91330110MA00000011',
    bank_name: '中国银行余杭支行',
    bank_account: '3301 0400 0000 0011',
    address: '浙江省杭州市余杭区云杉路88号',
    phone: '0571-88880011',
  }
  world.invoiceTitles.push(title)

  const order = (daysAgo: number, goodId: string, packageId: string, own: Partial<Order> = {}) =>
    addOrder(world, QINGLING, [packageItem(world, QINGLING, goodId, packageId)], {
      createdAt: now - daysAgo * DAY,
      ...own,
    })
  const bought = (daysAgo: number, goodId: string, packageId: string) =>
    order(daysAgo, goodId, packageId, { state: 'paid', payType: 'alipay' })

  order(400, '71', '71212', { state: 'refunded', payType: 'wechat' })
  const byMail = { type: 2 as const, user_email: 'finance@example.com', user_mobile: manager.phone }
  const byPost = {
    type: 1 as const,
    user_name: manager.username,
    user_phone: manager.phone,
    user_region: [
      { code: '330000', name: '浙江省' },
      { code: '330100', name: '杭州市' },
      { code: '330110', name: '余杭区' },
    ],
    user_address: '云杉路88号',
  }
  const invoiced = [
    [bought(353, '71', '71212'), 2, byMail],
    [bought(200, '81', '81100'), 2, byPost],
    [bought(120, '82', '82100'), 3, byPost],
    [bought(90, '82', '82100'), 1, byMail],
  ] as const
  for (const [paid, status, target] of invoiced)
    world.serviceInvoices.push({
      id: nextId(world),
      ...place,
      createdAt: paid.createdAt + DAY,
      status,
      cents: dueOf(world, paid),
      title,
      request: { order_ids: [orderNumber(paid)], invoice_id: title.id, ...target },
    })
  for (const item of invoiced[0][0].items) item.endsAt = now + 12 * DAY
  const withCoupon = bought(30, '81', '81100')
  for (const item of withCoupon.items) item.couponId = coupon.id
  Object.assign(coupon, { isUsed: true })
  order(20, '83', '83200', { state: 'cancelled' })
  order(2, '82', '821000')

  for (const { userId } of administratorsOf(world, QINGLING))
    sendSystemMessage(world, userId, {
      title: '服务即将到期',
      content: '贵企业的【工程项目管理】还有12天到期，到期后将无法登记新的数据，请及时续费。',
      send_time: now - 2 * DAY,
      company_id: QINGLING,
      url: [{ title: '立即续费', url: '/pages/mine/invoice' }],
    })
  seedActivities(world)
}
