import { DAY, dateText, MINUTE } from '../../../src/lib/time.ts'
import { CHENGJIANG, DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { dayIn, nextId, type World } from '../../world.ts'
import { addApplication, SUPPLIES } from '../applications/seed.ts'
import { applicationCalled } from '../applications/world.ts'
import { addDictionaries } from '../dictionary/seed.ts'
import { addRecord } from '../records/seed.ts'
import type { SavedRecord } from '../records/world.ts'
import { stockIn, STOCK_IN, supply, SUPPLY } from './forms.ts'
import { announce } from './shipments.ts'

const { storekeeper, otherMaster } = DEMO_PEOPLE

const MATERIALS = [
  ['商品混凝土 C30', '混凝土', '恒远', 'C30 P6', '坍落度 180±20', '立方米', '465.00', '320.00', '148800.00'],
  ['商品混凝土 C35', '混凝土', '恒远', 'C35 P8', '坍落度 180±20', '立方米', '492.50', '80.00', '39400.00'],
  ['膨胀剂', '外加剂', '恒远', 'HEA-Ⅱ', '掺量 8%', '吨', '1180.00', '6.50', '7670.00'],
]
const COLUMNS = 'cailiaomingcheng cailiaofenlei pinpai guigexinghao jishucanshu danwei danjia shuliang jine'

const rows = () =>
  MATERIALS.map((cells) =>
    Object.fromEntries(COLUMNS.split(' ').map((sign, index) => [sign, cells[index] ?? ''])),
  )

/** An order of concrete, of which nothing has been delivered yet. */
export function addSupplyOrder(world: World, companyId: string = QINGLING): SavedRecord {
  const isOwn = companyId === QINGLING
  const main = {
    daohuoshijian: dayIn(world, 3),
    daohuodizhi: [
      { name: '浙江省', code: '330000' },
      { name: '杭州市', code: '330100' },
      { name: '余杭区', code: '330110' },
      '云杉路K2+300',
    ],
    gonghuoleixing: '分批供货',
    gongyingshang: '恒远商品混凝土',
    lianxiren: '钱满仓',
    lianxidianhua: '13900001008',
    gonghuojine: '195870.00',
    cailiaofuzeren: isOwn ? storekeeper.username : otherMaster.username,
    fuzerendianhua: isOwn ? storekeeper.phone : otherMaster.phone,
  }
  const tables = { child_ghxd_gonghuoqingdan: rows() }
  const by = isOwn ? storekeeper.id : otherMaster.id
  return addRecord(world, { app_name: SUPPLY, by, companyId, age: 3 * DAY, main, tables })
}

/** A shipment of the order's first material, so long ago. */
export function addShipment(world: World, order: SavedRecord, age = 0): void {
  const companyId = world.applications.find(({ ca_id }) => ca_id === order.ca_id)?.companyId ?? ''
  const time = world.now() - age
  const fields = {
    fahuoriqi: dateText(time),
    fahuoren: '钱满仓',
    fahuodianhua: '13900001008',
    fahuojine: '22320.00',
    beizhu: '4 车，每车 12 方，预计上午到场。',
  }
  const id = nextId(world)
  const detail = rows()
    .slice(0, 1)
    .map((row) => ({ ...row, id, m_id: id, company_id: companyId, shuliang: '48.00', jine: '22320.00' }))
  announce(world, { id: nextId(world), companyId, order, fields, detail }, time)
}

export function seedOutsiders(world: World): void {
  const supplies = { app_group: SUPPLIES, icon_url: 'icon-material' }
  addApplication(world, {
    app_name: SUPPLY,
    ...supplies,
    icon_color: '#13a8b5',
    describe: '向供应商下达供货单',
    form: supply,
  })
  addApplication(world, {
    app_name: STOCK_IN,
    ...supplies,
    icon_color: '#12a15b',
    describe: '到场材料的验收入库',
    form: stockIn,
  })
  addDictionaries(world, { material_type: '混凝土 外加剂 钢材 水泥 砂石' })

  for (const companyId of [QINGLING, CHENGJIANG])
    addShipment(world, addSupplyOrder(world, companyId), 40 * MINUTE)
}

/** The links that a subcontractor and a supplier would get. */
export function outsiderLinks(world: World): Record<string, string> {
  function keyOf(name: string): string {
    const ca_id = applicationCalled(world, QINGLING, name)?.ca_id
    const id = world.records.find((record) => record.ca_id === ca_id && !record.reply)?.id
    return encodeURIComponent(JSON.stringify({ id, ca_id }))
  }
  return {
    'Answer to a complaint': `/#/pages/custom/h5CorrectiveReply?data=${keyOf('投诉登记')}`,
    'Shipment of material': `/#/pages/custom/h5CorrectiveSupply?state=supply&data=${keyOf(SUPPLY)}`,
  }
}
