// What a company's forms pick from: departments and colleagues, projects, dictionaries, suppliers and the like.
import type { RelationColumn } from '@/server/types'
import { newUser, nextId, type World } from '../world.ts'

const DEPARTMENTS: [name: string, parent?: string][] = [
  ['总经办'],
  ['财务部'],
  ['物资部'],
  ['工程部'],
  ['云杉路项目部', '工程部'],
  ['土建一组', '云杉路项目部'],
  ['安全质量部'],
]

/** They have no password, and are there to be picked. */
const COLLEAGUES = [
  ['吴志强', '云杉路项目部', '项目经理'],
  ['郑文静', '云杉路项目部', '资料员'],
  ['马永福', '土建一组', '工长'],
  ['黄志明', '土建一组', '测量员'],
] as const

const PROJECTS = [
  ['云杉路综合管廊', '杭州余杭城建集团', '38600000.00'],
  ['望湖花园二期', '望湖置业有限公司', '125000000.00'],
  ['青岭中学体育馆', '余杭区教育局', '21800000.00'],
  ['东塘河整治工程', '余杭区水利局', '6400000.00'],
] as const

const DICTIONARIES = {
  purchase_type: '钢材 水泥 商品混凝土 砂石 木材 五金',
  team_type: '钢筋工 木工 泥瓦工 架子工 电焊工',
  expense_type: '差旅费 招待费 办公费 车辆费 零星材料',
  tax_rate: '3 6 9 13',
}

const NAME = { key: 'name', title: '名称', line: 1 }
const PHONE = { key: 'phone', title: '电话', baseRules: 'phone' }

export const RELATION_COLUMNS: Partial<Record<string, RelationColumn[]>> = {
  supplier: [NAME, { key: 'purchase_type', title: '供应类别', code: 'purchase_type' }, PHONE],
  team: [NAME, { key: 'team_type', title: '工种', code: 'team_type' }, PHONE],
  material: [NAME, { key: 'spec', title: '规格' }, { key: 'unit', title: '单位' }],
}

/** The cells of each record, in the order of its columns. "+" parts the entries of a list. */
const RELATIONS = {
  supplier: [
    '杭州宏达钢材有限公司 钢材+五金 13900001001',
    '余杭永固混凝土有限公司 商品混凝土+砂石 13900001002',
    '临平森源木业经营部 木材 13900001003',
  ],
  team: ['马永福钢筋班 钢筋工 13900002001', '刘大成木工班 木工 13900002002'],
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

function seedCompany(world: World, companyId: string): void {
  const ids = new Map(DEPARTMENTS.map(([name]) => [name, nextId(world)]))
  for (const [name, parent = ''] of DEPARTMENTS)
    world.departments.push({ id: ids.get(name) ?? '', companyId, name, parentId: ids.get(parent) })

  PROJECTS.forEach(([title, client, amount], index) => {
    const sn = `XM${companyId}0${index + 1}`
    world.projects.push({ companyId, sn, title, client, amount, isSettled: index === PROJECTS.length - 1 })
  })

  for (const [dict_type, labels] of Object.entries(DICTIONARIES))
    world.dictionary.push(...labels.split(' ').map((dict_label) => ({ companyId, dict_type, dict_label })))

  for (const [relation_id, rows] of Object.entries(RELATIONS)) {
    for (const cells of rows.map((row) => row.split(' '))) {
      const entries = (RELATION_COLUMNS[relation_id] ?? []).map(({ key, code }, index) => {
        const text = cells[index] ?? ''
        return [key, code ? text.split('+') : text] as const
      })
      world.relations.push({ companyId, relation_id, values: Object.fromEntries(entries) })
    }
  }
}

export function seedBasics(world: World, homeCompanyId: string): void {
  for (const { id } of world.companies) seedCompany(world, id)
  COLLEAGUES.forEach(([username, department, job], index) => {
    const user = newUser({ id: String(201 + index), phone: `1390000300${index + 1}`, username, password: '' })
    world.users.push({ ...user, currentCompanyId: homeCompanyId })
    world.memberships.push({ userId: user.id, companyId: homeCompanyId, role: 'member', department, job })
  })
}
