import { outsiderRequests, type OutsideKey } from '@/server'
import { storage } from '@/shell'
import { materialsIn } from './materials'

/** Gives nothing if the link names no supply order. From then on, pickers offer the dictionaries of the order's company. */
export async function fetchOrder(key: OutsideKey | undefined) {
  if (!key) return undefined
  const { data, config } = (await outsiderRequests.fetchOrder(key)).data
  const materials = materialsIn(config.table_field)
  if (!materials) return undefined
  const { main: order, child_ghxd_gonghuoqingdan: rows = [] } = data
  storage.set('h5_company_id', order.company_id)
  return { order, rows, materials, table_js: config.table_js }
}
