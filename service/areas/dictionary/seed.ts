import type { RelationColumn } from '@/server/types'
import { nextId, type World } from '../../world.ts'

const DICTIONARIES = {
  purchase_type: '钢材 水泥 商品混凝土 砂石 木材 五金',
  team_type: '钢筋工 木工 泥瓦工 架子工 电焊工',
  labor_type: '钢筋工 木工 泥瓦工 架子工 电焊工 普工',
  expense_type: '差旅费 招待费 办公费 车辆费 零星材料',
  tax_rate: '3 6 9 13',
}

const NAME = { key: 'name', title: '名称', line: 1 }
const PHONE = { key: 'phone', title: '电话', baseRules: 'phone' }

export const RELATION_COLUMNS: Partial<Record<string, RelationColumn[]>> = {
  supplier: [NAME, { key: 'purchase_type', title: '供应类别', code: 'purchase_type' }, PHONE],
  team: [NAME, { key: 'team_type', title: '工种', code: 'team_type' }, PHONE],
  material: [NAME, { key: 'spec', title: '规格' }, { key: 'unit', title: '单位' }],
  // The teams of labourers.
  4: [{ key: 'team_name', title: '班组名称', line: 1 }, PHONE],
}

/** The cells of each record, in the order of its columns. "+" parts the entries of a list. */
const RELATIONS = {
  supplier: [
    '杭州宏达钢材有限公司 钢材+五金 13900001001',
    '余杭永固混凝土有限公司 商品混凝土+砂石 13900001002',
    '临平森源木业经营部 木材 13900001003',
  ],
  team: ['马永福钢筋班 钢筋工 13900002001', '刘大成木工班 木工 13900002002'],
  4: ['马永福钢筋班 13900002001', '刘大成木工班 13900002002', '何军架子班 13900002003'],
  material: [
    '螺纹钢 HRB400E-Φ20 吨',
    '盘螺 HRB400E-Φ8 吨',
    '普通硅酸盐水泥 P.O42.5 吨',
    '商品混凝土 C30 立方米',
    '中砂 细度2.6 吨',
    '碎石 5-25mm 吨',
    '覆膜模板 1830×915 张',
    '木方 40×70 根',
    '止水钢板 300×3 米',
    '防水卷材 SBS-4mm 卷',
    '扎丝 22号 公斤',
    '安全网 1.8×6m 张',
  ],
}

/** Gives every company these lists, by `dict_type`, with blanks between the words. */
export function addDictionaries(world: World, dictionaries: Record<string, string>): void {
  for (const { id: companyId } of world.companies) {
    for (const [dict_type, labels] of Object.entries(dictionaries))
      world.dictionary.push(...labels.split(' ').map((dict_label) => ({ companyId, dict_type, dict_label })))
  }
}

export function seedDictionary(world: World): void {
  addDictionaries(world, DICTIONARIES)
  for (const { id: companyId } of world.companies) {
    for (const [relation_id, rows] of Object.entries(RELATIONS)) {
      for (const cells of rows.map((row) => row.split(' '))) {
        const entries = (RELATION_COLUMNS[relation_id] ?? []).map(({ key, code }, index) => {
          const text = cells[index] ?? ''
          return [key, code ? text.split('+') : text] as const
        })
        world.relations.push({
          id: nextId(world),
          companyId,
          relation_id,
          values: Object.fromEntries(entries),
        })
      }
    }
  }
}
