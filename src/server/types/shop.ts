// What a company buys of the service itself: goods, orders, coupons and invoices.
import type { Division, Flag, ListPage, PageQuery } from './common'
import type { CompanyScale } from './companies'

/** An amount in yuan. Some come as texts. */
type Money = number | string

/** 1: a solution, sold by the company's size and by years. 2: a value-added service, sold in packages. */
export type GoodType = 1 | 2
/** 3: a solution for a larger company than before. */
export type ServeType = GoodType | 3

export interface ServiceSolution {
  id: string
  type: GoodType
  solution_name: string
  solution_describe: string
  /** Markup. */
  solution_detail: string
  /** How much of the service the company has left, or for how long. */
  text: string
  is_expired: Flag
  /** There is no larger size to change to. */
  is_max: Flag
  /** The code of the service in DingTalk's marketplace. */
  goods_code?: string
}

export interface ServicePackage {
  id: string
  /** In months for a solution, else a quantity. */
  duration: number
  unit: string
  price: Money
  /** A value-added service has none. */
  scale?: CompanyScale
  is_buy?: Flag
}

export interface ScaleGroup {
  name: string
  /** False for a size that the company has outgrown. */
  purchase: Flag
  data: ServicePackage[]
}

export interface UpgradeOption {
  scale: Pick<CompanyScale, 'id' | 'name'>
  price: Money
}

export interface ServiceGoods {
  solution: ServiceSolution[]
  value_added: ServiceSolution[]
}

export interface PackageQuery {
  solution_id: string
  serve_type: ServeType
}

export interface PackageList<Option> {
  list: Option[]
  solution: ServiceSolution
}

export interface ValueAddedQuery {
  requestServer: 'app'
  app_method: string
}

export interface ValueAddedEntry {
  solution: Pick<ServiceSolution, 'id' | 'solution_name' | 'solution_describe' | 'solution_detail'> & {
    surplus_num: number
  }
  surplus_num: number
  unit: string
  goods_code: string
}

export interface MarketplaceForm {
  type: 'h5_ding'
  company_id: string
  package_code: string
  /** The encoded address of the page to come back to. */
  callback_url: string
}

export interface OrderForm {
  params: { solution_name?: string; serve_id: string; pack_id: string }[]
}

export interface UpgradeForm {
  scale_id: string
  solution_id: string
}

export interface CouponTicket {
  /** 1 cash, 2 discount, 3 a gift, 4 a recharge card, 5 a shopping card, 6 a value-added service. */
  gift_type: number
  /** Only for a value-added service: 1 SMS, 2 invoice, 3 ID card and 4 bank receipt recognition. */
  gift_nature?: number
  gift_name?: string
  /** The price from which the coupon may be used. */
  deduct_full?: Money
  /** In yuan. For a discount, the tenths of the price that are left to pay: 8 means 80 %. Otherwise a quantity. */
  deduct_value?: Money
  /** 2 only when buying, 3 only when renewing. */
  use_rule?: number
  use_scope?: number
  desc?: string
}

export interface CouponRecord {
  id: string
  /** 2 for the chosen coupon. */
  ticket_status: number
  expire_time: string
  ticket: CouponTicket
}

/** In the cart's lists, a coupon's terms stand beside its id. */
export type PlainCoupon = Omit<CouponRecord, 'ticket'> & CouponTicket

export interface CouponLists<Coupon = CouponRecord> {
  usable?: Coupon[]
  disabled?: Coupon[]
}

/** Without an `id`, the item goes without a coupon. */
export interface CouponChoice {
  order_id: string
  pack_id: string
  id?: string
}

type Wording = { id: number; title: string }[]
export type CouponConfig = Record<'gift_nature' | 'gift_type' | 'use_rule' | 'use_scope', Wording>

/** 1 not yet used, 2 used, 3 expired. */
export type CouponQuery = PageQuery & { type: 1 | 2 | 3 }
export type CouponPage = ListPage<CouponRecord> & { page_size: number }

export interface ServiceOrderItem {
  id: string
  serve_name: string
  serve_type: ServeType
  packages_id: string
  packages_price: Money
  duration: number
  unit: string
  scale?: Pick<CompanyScale, 'min' | 'max'>
  /** In seconds. */
  end_time?: number | ''
  coupon?: CouponRecord[]
}

/** 1 asked for, 2 issued, 3 being issued. */
type InvoiceStatus = 1 | 2 | 3
export type PayType = 'wechat' | 'alipay'

export interface ServiceOrder {
  id: string
  order_no: string
  subject: string
  /** 1 unpaid, 2 paid, 3 refunded, else cancelled. */
  pay_status: number
  /** Set if the order can be paid while it is unpaid. */
  installed: Flag
  create_time: string
  /** For how long after its creation the order can be paid, in ms. */
  expires: number
  /** Before coupons. */
  price: Money
  pay_price: Money
  pay_type?: PayType | ''
  invoice_log_id?: string
  invoice?: { status: InvoiceStatus }
  items: ServiceOrderItem[]
}

/** What the list of unpaid orders tells of each. */
export type UnpaidOrder = Pick<ServiceOrder, 'id' | 'subject' | 'create_time' | 'expires'>

/** `expires` holds for all orders of the page. */
export type OrderPage = ListPage<ServiceOrder> & { expires: number }

export interface CouponCheck {
  order_id: string
  items: { id: string; coupon_id?: string }[]
}

export interface PaymentForm {
  order_id: string
  pay_type: PayType
}

export interface ServiceInvoiceTitle {
  /** Empty for a new title. */
  id: string
  title_name: string
  tax_number: string
  bank_name: string
  bank_account: string
  address: string
  phone: string
}

export type TitleSuggestion = Partial<ServiceInvoiceTitle>

interface Addressee<Region> {
  user_name: string
  user_phone: string
  user_region: Region
  user_address: string
}

interface Mailbox {
  user_email: string
  user_mobile: string
}

/** 1 on paper, 2 by e-mail. */
export type InvoiceRequest = { order_ids: string[]; invoice_id: string } & (
  ({ type: 1 } & Addressee<Division[]>) | ({ type: 2 } & Mailbox)
)

export interface ServiceInvoice extends Partial<Addressee<string>>, Partial<Mailbox> {
  id: string
  out_type: 1 | 2
  status: InvoiceStatus
  title_name: string
  tax_number: string
  money: Money
  create_time: string
  courier_number?: string
  invoice_url?: string
}

export interface ActivityRecord {
  id: string
  title: string
  image_url?: { url: string }[]
  start_time: string
  end_time: string
  /** 1 over, 2 not yet begun. */
  time_out: number
  /** 1: the activity is described on the service's common page, not at `custom_url`. */
  custom_status: number
  custom_url: string
}
