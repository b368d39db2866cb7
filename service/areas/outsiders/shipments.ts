// Shipments under a supply order. A supplier announces them by the order's link; the office takes them into stock.
import type { ListPage, Shipment, ShipmentEntry, SupplyOrder } from '@/server/types'
import { toDecimal } from '../../../src/lib/decimal.ts'
import { SECOND } from '../../../src/lib/time.ts'
import { caller, objects, oneOf, paged, Refusal, text, type Answers, type Call } from '../../call.ts'
import { sendMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { applicationCalled } from '../applications/world.ts'
import { companyName, membersOf } from '../companies/world.ts'
import { applicationOfRecord, linkedRecord, recordView } from '../records/savedRecords.ts'
import { STATUS } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'
import { STOCK_IN } from './forms.ts'

type Sent = Pick<Shipment['main'], 'fahuoriqi' | 'fahuoren' | 'fahuodianhua' | 'fahuojine' | 'beizhu'>

interface HeldShipment {
  id: string
  companyId: string
  order: SavedRecord
  fields: Sent
  detail: Shipment['detail']
  isInStock?: true
}

declare module '../../world.ts' {
  interface World {
    /** The newest first. */
    shipments: HeldShipment[]
  }
}

/** Keeps a shipment, and tells everybody in the company. */
export function announce(world: World, shipment: HeldShipment, send_time = world.now()): void {
  const { id: skip_id, companyId: company_id, order, detail } = shipment
  world.shipments.unshift(shipment)
  const content = { 供应商: order.main.gongyingshang, 明细: `${detail.length} 项材料` }
  for (const { userId } of membersOf(world, company_id)) {
    sendMessage(world, userId, 'project', {
      company_id,
      send_time,
      skip_id,
      name: String(order.main.source_prj_name),
      type: 'supply',
      icon: 'supply',
      app_name: '材料供货',
      title: `${String(detail[0]?.cailiaomingcheng)}已发货`,
      url: '/pages/custom/h5CorrectiveSupply',
      content: Object.entries(content).map(([key, value]) => ({ key, value: String(value), is_row: 1 })),
    })
  }
}

function findShipment({ world }: Call, id: string): HeldShipment {
  const shipment = world.shipments.find((held) => held.id === id)
  if (!shipment) throw new Refusal('发货单不存在')
  return shipment
}

/** The one that a save in the caller's company takes into stock. */
export function unstoredShipment(call: Call): HeldShipment {
  const shipment = findShipment(call, text(call, 'supply_id'))
  const { companyId } = caller(call)
  if (shipment.companyId !== companyId) throw new Refusal('发货单不存在')
  if (shipment.isInStock) throw new Refusal('该发货单已入库')
  return shipment
}

function shipmentView(
  world: World,
  { id, companyId, order, fields, detail, isInStock }: HeldShipment,
): Shipment {
  const { data, config } = recordView(world, applicationOfRecord(world, order), order)
  const stock = applicationCalled(world, companyId, STOCK_IN)
  const main = {
    ...(data.main as unknown as SupplyOrder),
    ...fields,
    id,
    company_name: companyName(world, companyId),
  }
  return {
    main,
    detail,
    ca_id: stock?.ca_id ?? '',
    config: { ...config, app_id: stock?.app_id ?? '' },
    enter_status: isInStock ? 1 : 0,
  }
}

function takeRows(call: Call, companyId: string): Shipment['detail'] {
  const rows = objects(call, 'detail')
  if (rows.length === 0) throw new Refusal('请添加发货明细')
  return rows.map((row) => {
    oneOf(row, 'company_id', [companyId])
    oneOf(row, 'id', [''])
    if ('pk_id' in row.fields || 'xuanzecailiao' in row.fields) throw new Refusal('明细格式不正确')
    const id = nextId(call.world)
    const now = Math.floor(call.world.now() / SECOND)
    return { ...row.fields, id, m_id: id, create_time: now, update_time: now, delstatus: 0 }
  })
}

export const shipmentAnswers: Answers = {
  'POST /api/companyApplicationH5/edit'(call) {
    const { application, record } = linkedRecord(call)
    const { data, config, reply } = recordView(call.world, application, record)
    const company_name = companyName(call.world, application.companyId)
    const main = { ...data.main, company_name, status: record.status }
    return { data: { data: { ...data, main }, config, reply } }
  },

  'GET /application/supply/list'(call) {
    const orderId = text(call, 'link_id')
    const sent = call.world.shipments.filter(({ order }) => order.id === orderId)
    const rows = sent.map(({ id, fields: { fahuoriqi, fahuojine, beizhu } }) => ({
      id,
      fahuoriqi,
      fahuojine,
      beizhu,
    }))
    return { data: paged(call, rows, 10) satisfies ListPage<ShipmentEntry> }
  },

  'GET /application/supply/edit': (call) => ({
    data: shipmentView(call.world, findShipment(call, text(call, 'id'))),
  }),

  'POST /application/supply/save'(call) {
    const order = call.world.records.find(({ id }) => id === text(call, 'link_id'))
    if (!order) throw new Refusal('供货单不存在')
    if (order.status === STATUS.voided) throw new Refusal('该供货单已作废，请勿发货')
    const { companyId } = applicationOfRecord(call.world, order)
    oneOf(call, 'company_id', [companyId])
    oneOf(call, 'id', [''])
    const [fahuoriqi, fahuoren, fahuodianhua, beizhu] = [
      text(call, 'fahuoriqi'),
      text(call, 'fahuoren'),
      text(call, 'fahuodianhua'),
      text(call, 'beizhu'),
    ]
    if (!/^\d{4}-\d{1,2}-\d{1,2}$/.test(fahuoriqi)) throw new Refusal('请选择发货时间')
    const fahuojine = String(call.fields.fahuojine)
    if (!toDecimal(fahuojine)) throw new Refusal('发货金额不正确')
    if (beizhu.length > 1000) throw new Refusal('发货说明不能超过1000字')
    const fields = { fahuoriqi, fahuoren, fahuodianhua, fahuojine, beizhu }
    announce(call.world, {
      id: nextId(call.world),
      companyId,
      order,
      fields,
      detail: takeRows(call, companyId),
    })
    return { msg: '发货成功' }
  },
}
