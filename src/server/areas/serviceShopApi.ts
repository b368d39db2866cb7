import { ask, get, write } from '../bindings'
import type {
  CouponChoice,
  CouponLists,
  ManualClasses,
  ManualClassQuery,
  ManualEntry,
  OrderForm,
  PackageList,
  PackageQuery,
  PlainCoupon,
  ScaleGroup,
  ServiceOrder,
  ServicePackage,
  UpgradeForm,
  UpgradeOption,
} from '../types'

export const serviceShopApi = {
  api_renew_lists: get<PackageQuery, PackageList<ScaleGroup | ServicePackage>>('/api/renew/lists', 'otherBase', 'loading'),
  api_renew_upgradeList: get<PackageQuery, PackageList<UpgradeOption>>('/api/renew/upgradeList', 'otherBase', 'loading'),
  api_order_create: write<OrderForm, ServiceOrder>('/api/order/create', 'otherBase', 'loading'),
  api_order_upgradePackage: write<UpgradeForm, ServiceOrder>('/api/order/upgradePackage', 'otherBase', 'loading'),
  api_getCoupon: get<{ pack_id: string }, CouponLists<PlainCoupon> | null>('/api/mem_ticket/pick_ticket', 'otherBase', 'loading'),
  api_setClock: ask<CouponChoice>('/api/mem_ticket/clock_ticket', 'otherBase', 'loading'),
  api_getClassManual: get<ManualClassQuery, ManualClasses>('/api/help/classify', 'otherBase', 'loading'),
  api_getCommonProblems: get<undefined, Pick<ManualEntry, 'id' | 'data_name'>[]>('/api/help/home', 'otherBase', 'loading'),
}
