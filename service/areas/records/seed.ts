// Records of each form, at all stages of their flows. They have really gone through them, so their to-dos open.
import type { ListRow } from '@/server/types'
import { DAY, dateText, HOUR, MINUTE, SECOND } from '../../../src/lib/time.ts'
import { CHENGJIANG, DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { dayIn, nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { applicationCalled } from '../applications/world.ts'
import type { Picks } from './flowRoutes.ts'
import { tellOfReply } from './replies.ts'
import { isDue, markRead, pass, reject, repeal, startFlow, STATUS, turnsOf } from './runFlow.ts'
import { discard, filesWith } from './savedRecords.ts'
import type { SavedRecord } from './world.ts'

const { master, manager, foreman, storekeeper, otherMaster, projectHead } = DEMO_PEOPLE
const OPINIONS = ['情况属实，同意', '', '同意，注意控制成本', '同意']

export interface Story {
  app_name: string
  by: string
  companyId?: string
  /** How long ago it was submitted, in ms. */
  age?: number
  main: Record<string, unknown>
  tables?: Record<string, ListRow[]>
  picks?: Picks
  /** So many people have passed it since. */
  passes?: number
  isUrgent?: boolean
  isVoided?: true
  /** Its readers have not looked at it yet. */
  isUnread?: true
}

/** A date in a story, so many days from when it is told. */
const inDays = (days: number) => (world: World) => dayIn(world, days)

const tell = (world: World, values: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(values).map(([sign, value]: [string, unknown]) => [
      sign,
      typeof value === 'function' ? (value as ReturnType<typeof inDays>)(world) : value,
    ]),
  )

/** Moves all that has happened to a record into the past. To-dos that are no longer due have been handled. */
function backdate(world: World, record: SavedRecord, age: number): void {
  const turns = turnsOf(world, record)
  const timeOf = (place: number) => record.createdAt + place * Math.min(age / 10, 50 * MINUTE)
  record.createdAt -= age
  turns.filter(({ step }) => step.time > 0).forEach(({ step }, place) => (step.time = timeOf(place)))
  record.log.forEach((entry, place) => (entry.update_time = Math.floor(timeOf(place) / SECOND)))
  for (const { record: message } of world.messages) {
    const turn = turns.find(({ step }) => step.id === message.run_flow_step_id)
    if (!turn) continue
    const isOpen = isDue(turn) || (message.genre === 2 && turn.step.status === STATUS.waiting)
    Object.assign(message, { send_time: message.send_time - age }, isOpen ? {} : { is_read: 1, status: 2 })
  }
}

/** Submits a record and plays its flow as far as the story goes. */
export function addRecord(world: World, story: Story): SavedRecord {
  const { app_name, by: userId, companyId = QINGLING, age = 0, tables = {}, passes = 0, isUrgent } = story
  const ca_id = applicationCalled(world, companyId, app_name)?.ca_id ?? ''
  const project = world.projects.filter((held) => held.companyId === companyId)[
    companyId === QINGLING ? 0 : 1
  ]
  const starter = { fqr: usernameOf(world, userId), faqirq: dateText(world.now() - age) }
  const main = {
    ...starter,
    source_prj_name: project?.title,
    project_sn: project?.sn,
    ...tell(world, story.main),
  }
  for (const row of Object.values(tables).flat()) {
    const id = nextId(world)
    Object.assign(row, tell(world, row), { id, pk_id: id })
  }
  const empty = { status: 0, createdAt: world.now(), editLogs: [], flow: [], log: [] }
  const record: SavedRecord = { ...empty, id: nextId(world), ca_id, userId, isUrgent, main, tables }
  world.records.unshift(record)

  startFlow(world, record, story.picks ?? {})
  for (let count = 0; count < passes && record.status === 0; count++) {
    const turn = turnsOf(world, record).find(isDue)
    if (turn) pass(turn, OPINIONS[count % OPINIONS.length] ?? '')
  }
  if (!story.isUnread)
    turnsOf(world, record)
      .filter(({ step }) => step.isAsked)
      .forEach(markRead)
  if (story.isVoided) repeal(world, record)
  if (age > 0) backdate(world, record, age)
  return record
}

const MATERIALS = {
  螺纹钢: ['钢材', 'HRB400E-Φ20', '吨', 3860],
  商品混凝土: ['商品混凝土', 'C30', '立方米', 465],
  覆膜模板: ['木材', '1830×915', '张', 52],
  防水卷材: ['五金', 'SBS-4mm', '卷', 215],
  安全网: ['五金', '1.8×6m', '张', 28],
} as const

export function purchase(shiyou: string, cailiao: keyof typeof MATERIALS, count: number, checkedBy: string) {
  const [leibie, guige, danwei, price] = MATERIALS[cailiao]
  const [shuliang, danjia, jine] = [count, price, count * price].map((amount) => amount.toFixed(2))
  return {
    app_name: '采购申请',
    main: { shiyou, leibie, daohuoriqi: inDays(7), caigouzonge: jine },
    tables: { mingxi: [{ cailiao, guige, danwei, shuliang, danjia, jine }] },
    picks: { purchase_site: [checkedBy] },
  }
}

export function expense(shiyou: string, leixing: string, jine: string, zhaopian: string[] = []) {
  return {
    app_name: '费用报销',
    main: { shiyou, baoxiaojine: jine, zhaopian },
    tables: { feiyong: [{ leixing, riqi: inDays(-14), jine }] },
  }
}

export function contract(
  hetongmingcheng: string,
  hetongbianhao: string,
  hetongjine: string,
  wenjian: string[] = [],
) {
  const main = {
    hetongmingcheng,
    hetongbianhao,
    hetongjine,
    shuilv: '13',
    gongyingshang: '杭州宏达钢材有限公司',
    wenjian,
  }
  return { app_name: '合同登记', main, tables: { qingdan: [] } }
}

const SITE = [
  { name: '浙江省', code: '330000' },
  { name: '杭州市', code: '330100' },
  { name: '余杭区', code: '330110' },
  '云杉路K2+300',
]

function siteLog(bianhao: string, days: number) {
  const work = { tianqi: '晴', gongzhong: '钢筋工,木工', renshu: '36.00', jindu: '45', chanzhi: '86500.00' }
  return {
    app_name: '施工日志',
    main: { ...work, bianhao, riqi: inDays(-days), didian: SITE },
    age: days * DAY,
  }
}

function finding(wenti: string, buwei: string, zhaopian: string[]) {
  return { app_name: '质量&安全', main: { wenti, buwei, dengji: '一般', qixian: inDays(2), zhaopian } }
}

export const drawing = (sky: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path d="M0 0h64v64H0z" fill="${sky}"/><path d="M0 54h64v10H0z" fill="#b9a98f"/><path d="M8 54V26h20v28zM32 54V36h14v18z" fill="#8a9bb3"/><path d="M52 54V10M30 14h30M36 14v9" stroke="#f08200" stroke-width="2"/></svg>`

export function addFile(world: World, title: string, type: 'png' | 'txt', content: string): string {
  const id = nextId(world)
  const key = `flow/11/demo/${id}.${type === 'png' ? 'svg' : type}`
  const mimeType = type === 'png' ? 'image/svg+xml' : 'text/plain; charset=utf-8'
  world.bucket.objects.set(key, { content: Buffer.from(content), type: mimeType })
  world.files.push({ id, key, url: key, title, type, userId: foreman.id, companyId: QINGLING })
  return id
}

function sendBack(world: World, record: SavedRecord, memo: string): void {
  const turn = turnsOf(world, record).find(isDue)
  const start = record.flow[0]
  if (turn && start) reject(turn, start, memo)
  backdate(world, record, 3.5 * DAY)
}

/** The reply to a finding, of which the whole company has been told. */
function mend(world: World, record: SavedRecord, reply_content: string, pictures: string[]): void {
  const send_time = world.now() - 6 * DAY
  record.reply = {
    create_time: Math.floor(send_time / SECOND),
    reply_content,
    reply_file: filesWith(world, pictures),
  }
  tellOfReply(world, record, usernameOf(world, foreman.id), { send_time, is_read: 1 })
}

export function seedRecords(world: World): void {
  const add = (story: Story) => addRecord(world, story)
  const photos = (...skies: string[]) =>
    skies.map((sky, index) => addFile(world, `现场${index + 1}`, 'png', drawing(sky)))
  const paper = (title: string) => [addFile(world, title, 'txt', `${title}（示例）`)]
  const done = { passes: Infinity }
  const voided = { isVoided: true } as const

  add({
    ...expense('重复提交的加油费', '车辆费', '420.00', photos('#e8e1ff')),
    ...voided,
    by: foreman.id,
    age: 26 * DAY,
  })
  add({
    ...contract('砂石供应意向书', 'HT-2026-003', '48000.00', paper('砂石供应意向书')),
    ...voided,
    by: master.id,
    age: 25 * DAY,
  })
  add({ ...siteLog('RZ-000', 24), ...voided, by: foreman.id })
  add({
    ...contract('脚手架租赁合同', 'HT-2026-004', '72000.00', paper('脚手架租赁合同')),
    by: projectHead.id,
    age: 22 * DAY,
  })
  add({
    ...expense('工地临时用电维修', '零星材料', '460.00', photos('#d9f2e3')),
    by: foreman.id,
    age: 21 * DAY,
  })
  add({ ...purchase('地下室底板钢筋', '螺纹钢', 42, projectHead.id), ...done, by: foreman.id, age: 20 * DAY })
  add({
    ...purchase('二层梁板混凝土', '商品混凝土', 180, projectHead.id),
    ...done,
    by: foreman.id,
    age: 16 * DAY,
  })
  add({
    ...purchase('标准层模板周转', '覆膜模板', 600, projectHead.id),
    ...voided,
    by: foreman.id,
    age: 15 * DAY,
  })
  add({
    ...expense('赴上海考察盾构设备', '差旅费', '1286.50', photos('#cfe3ff', '#ffe6c7')),
    ...done,
    by: foreman.id,
    age: 12 * DAY,
  })
  add({
    ...contract('塔吊租赁合同', 'HT-2026-002', '96000.00', paper('塔吊租赁合同')),
    ...done,
    by: manager.id,
    age: 9 * DAY,
  })
  const mended = add({
    ...finding('基坑临边防护缺失', '2号基坑东侧', photos('#ffe6c7')),
    by: projectHead.id,
    age: 7 * DAY,
  })
  mend(world, mended, '已补装防护栏杆并挂设密目网。', photos('#d9f2e3'))
  add({ ...purchase('外架安全网更换', '安全网', 200, foreman.id), ...done, by: storekeeper.id, age: 4 * DAY })
  const costly = add({
    ...purchase('屋面防水卷材', '防水卷材', 120, projectHead.id),
    by: storekeeper.id,
    passes: 1,
  })
  sendBack(world, costly, '单价高于上月，请重新询价')
  add({ ...siteLog('RZ-001', 3), by: foreman.id })
  add({
    ...finding('配电箱未上锁', '钢筋加工棚', photos('#cfe3ff', '#e8e1ff')),
    by: projectHead.id,
    age: 2 * DAY,
  })
  add({
    ...contract('钢材采购合同', 'HT-2026-001', '162120.00', paper('钢材采购合同')),
    ...done,
    by: manager.id,
    age: DAY,
    isUnread: true,
  })
  add({
    ...purchase('管廊外墙防水', '防水卷材', 240, projectHead.id),
    by: foreman.id,
    age: 20 * HOUR,
    passes: 2,
  })
  add({
    ...purchase('顶板混凝土浇筑', '商品混凝土', 320, projectHead.id),
    by: foreman.id,
    age: 6 * HOUR,
    passes: 3,
  })
  add({ ...purchase('楼梯间模板补料', '覆膜模板', 80, foreman.id), by: storekeeper.id, age: 3 * HOUR })
  add({
    ...purchase('三层柱墙钢筋', '螺纹钢', 36, foreman.id),
    by: storekeeper.id,
    age: 12 * MINUTE,
    isUrgent: true,
  })
  add({
    ...purchase('小区道路雨水井', '商品混凝土', 60, master.id),
    by: otherMaster.id,
    companyId: CHENGJIANG,
    age: 5 * HOUR,
  })

  const payment = {
    shoukuanfang: '余杭永固混凝土有限公司',
    jine: '83700.00',
    yongtu: '11月混凝土款',
    fukuanleixing: '材料款',
  }
  add({ app_name: '付款申请', main: payment, ...done, by: storekeeper.id, age: 5 * DAY })
  const machine = { jixie: '25t 汽车吊', neirong: '钢筋吊运', taiban: '1.50', riqi: inDays(-1) }
  add({ app_name: '机械台班', main: machine, ...done, by: foreman.id, age: DAY })

  for (const by of [master.id, foreman.id]) {
    discard(world, add({ ...siteLog(`RZ-${by}`, 11), by }))
    discard(world, add({ ...finding('脚手板未满铺', '三层外架', []), by, age: 8 * DAY }))
  }
}
