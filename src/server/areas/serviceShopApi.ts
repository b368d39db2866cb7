import { get, mark, write } from '../bindings'

/** The service shop. */
export const serviceShopApi = {
  api_renew_lists: get('/api/renew/lists', 'otherBase', 'loading'),
  api_renew_upgradeList: get('/api/renew/upgradeList', 'otherBase', 'loading'),
  api_order_create: write('/api/order/create', 'otherBase', 'loading'),
  api_order_upgradePackage: write('/api/order/upgradePackage', 'otherBase', 'loading'),
  api_getCoupon: get('/api/mem_ticket/pick_ticket', 'otherBase', 'loading'),
  api_setClock: mark('/api/mem_ticket/clock_ticket', 'otherBase', 'loading'),
  api_getClassManual: get('/api/help/classify', 'otherBase', 'loading'),
  api_getCommonProblems: get('/api/help/home', 'otherBase', 'loading'),
}
