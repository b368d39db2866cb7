import type {
  ActivityRecord,
  CouponTicket,
  InvoiceRequest,
  PayType,
  ServeType,
  ServiceInvoiceTitle,
} from '@/server/types'
import type { World } from '../../world.ts'
import type { Good } from './catalogue.ts'

/** What a company has of a good: a solution for a size and until a time, or a quantity. */
export interface Holding {
  companyId: string
  goodId: string
  scaleId?: string
  endsAt?: number
  quantity?: number
}

export interface OrderItem {
  id: string
  goodId: string
  serveType: ServeType
  packageId: string
  duration: number
  unit: string
  scaleId?: string
  /** Until when the company has the solution through this order. */
  endsAt?: number
  cents: number
  couponId?: string
}

export interface Order {
  id: string
  companyId: string
  createdAt: number
  state: 'unpaid' | 'paid' | 'refunded' | 'cancelled'
  payType?: PayType
  items: OrderItem[]
}

export interface Coupon {
  id: string
  userId: string
  endsAt: number
  isUsed?: true
  ticket: CouponTicket
}

export interface HeldInvoice {
  id: string
  companyId: string
  createdAt: number
  status: 1 | 2 | 3
  cents: number
  title: ServiceInvoiceTitle
  request: InvoiceRequest
}

declare module '../../world.ts' {
  interface World {
    holdings: Holding[]
    /** The newest first. */
    orders: Order[]
    coupons: Coupon[]
    /** What a provider has been asked to collect, by the code in its page's address. */
    payments: Map<string, { orderId: string; cents: number; payType: PayType }>
    invoiceTitles: (ServiceInvoiceTitle & { companyId: string })[]
    serviceInvoices: HeldInvoice[]
    activities: ActivityRecord[]
  }
}

/** Begins with nothing. */
export function holdingOf({ holdings }: World, companyId: string, { id: goodId }: Pick<Good, 'id'>): Holding {
  const held = holdings.find((holding) => holding.companyId === companyId && holding.goodId === goodId)
  if (held) return held
  const holding: Holding = { companyId, goodId }
  holdings.push(holding)
  return holding
}
