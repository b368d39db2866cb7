// What the service sells of itself, the coupons for it, and its activities.
import { paged, signedInUser, type Area } from '../../call.ts'
import { couponAnswers } from './coupons.ts'
import { goodsAnswers } from './goods.ts'
import { invoiceAnswers } from './invoices.ts'
import { orderAnswers } from './orders.ts'
import { paymentAnswers } from './payments.ts'
import { seedShop } from './seed.ts'

export const shop = {
  world: () => ({
    holdings: [],
    orders: [],
    coupons: [],
    payments: new Map(),
    invoiceTitles: [],
    serviceInvoices: [],
    activities: [],
  }),
  seed: seedShop,

  answers: {
    other: {
      ...goodsAnswers,
      ...orderAnswers,
      ...paymentAnswers,
      ...couponAnswers,
      ...invoiceAnswers,

      'GET /api/activity/list'(call) {
        signedInUser(call)
        const { activities } = call.world
        return { data: { ...paged(call, activities), total: activities.length } }
      },
    },
  },
} satisfies Area
