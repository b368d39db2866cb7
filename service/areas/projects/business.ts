// The business that the demonstration's projects have done so far, entered month by month.
import type { InvoiceKind } from '@/server/types'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { SECOND } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { nextId, type World } from '../../world.ts'
import { applicationCalled } from '../applications/world.ts'
import { incomeValues } from '../invoices/incomes.ts'
import { invoiceValues, newInvoice } from '../invoices/invoices.ts'
import { addPart, addReport, addWork, findConstruction, type Construction } from '../construction/world.ts'
import { newWorker } from '../workers/world.ts'
import { START } from '../records/flowRoutes.ts'
import { STATUS } from '../records/runFlow.ts'
import { addFile, drawing } from '../records/seed.ts'
import type { SavedRecord } from '../records/world.ts'
import type { Side } from './books.ts'
import { monthsBefore } from './seed.ts'
import type { Project } from './world.ts'

interface Partner {
  name: string
  side: Side
  /** Of what the client pays. */
  share: number
  number: string
}

const { clerk } = DEMO_PEOPLE
const yuan = (amount: number) => amount.toFixed(2)
/** So that no month is like the last one. */
const sway = (index: number) => [0.8, 1.15, 1, 1.3, 0.75][index % 5] ?? 1

const PARTNERS: Omit<Partner, 'number'>[] = [
  { name: '浙江远达钢铁有限公司', side: '材料', share: 0.22 },
  { name: '马永福钢筋班', side: '劳务', share: 0.16 },
  { name: '浙江中安机电安装有限公司', side: '分包', share: 0.14 },
  { name: '杭州建友混凝土有限公司', side: '材料', share: 0.16 },
  { name: '刘大成木工班', side: '劳务', share: 0.1 },
]

const INVOICES: Record<Side, InvoiceKind> = { 材料: 'cl', 劳务: 'lw', 分包: 'fb' }

/** A project's scribe. What it enters has been approved long ago, so nobody is asked about it any more. */
export function scribe(world: World, { companyId, sn, title }: Project) {
  const caIdOf = (app_name: string) => applicationCalled(world, companyId, app_name)?.ca_id ?? ''
  const entered: SavedRecord[] = []

  function enter(
    app_name: string,
    date: string,
    main: Record<string, unknown>,
    own: Partial<SavedRecord> = {},
  ) {
    const time = new Date(`${date}T09:00`).getTime()
    const userId = clerk.id
    const step = { id: nextId(world), userId, status: STATUS.passed, opinion: '', time }
    entered.push({
      id: nextId(world),
      ca_id: caIdOf(app_name),
      userId,
      status: STATUS.passed,
      main: { fqr: clerk.username, faqirq: date, source_prj_name: title, project_sn: sn, ...main },
      tables: {},
      editLogs: [],
      createdAt: time,
      flow: [{ ...START, id: nextId(world), act_type: '', steps: [step] }],
      log: [{ msg: `${clerk.username} 提交了申请`, update_time: time / SECOND }],
      ...own,
    })
  }

  function invoice({ name, side, number }: Partner, day: string, amount: string) {
    const kind = INVOICES[side]
    const contract = { name: `${name}${side}合同`, number }
    const place = { ca_id: caIdOf(INVOICE_KINDS[kind].titleText), userId: clerk.id }
    const delivery = { project: { sn, title }, contract, seller: name, amount, day, by: clerk }
    const createdAt = new Date(`${day}T09:00`).getTime()
    entered.push(newInvoice(world, { ...place, createdAt }, invoiceValues(world, kind, delivery)))
  }

  return { enter, invoice, entered }
}

type Scribe = ReturnType<typeof scribe>

function signContracts(
  { enter }: Scribe,
  project: Project,
  total: number,
  date: string,
  partners: Partner[],
): void {
  const { title, client } = project
  enter('施工合同', date, {
    hetongmingcheng: `${title}施工总承包合同`,
    hetongbianhao: `SG-${project.sn}`,
    hetongjine: yuan(total),
    qiandingriqi: date,
    duifang: client,
  })
  enter('开工报告', date, { qingkuangshuoming: `${title}具备开工条件`, kaigongriqi: date })
  for (const { name, side, share, number } of partners) {
    const main = {
      hetongmingcheng: `${name}${side}合同`,
      hetongbianhao: number,
      hetongjine: yuan(total * share),
    }
    if (side === '材料') enter('合同登记', date, { ...main, gongyingshang: name, shuilv: '13', wenjian: [] })
    else enter('劳务分包合同', date, { ...main, leixing: side, duifang: name })
  }
}

/** One partner's month: what was done, paid for and invoiced. */
function workWith({ enter, invoice }: Scribe, partner: Partner, date: string, amount: number) {
  const { name, side, number } = partner
  const done: Record<Side, [app_name: string, main: object]> = {
    材料: [
      '材料入库',
      {
        gongyingshang: name,
        bencirukujine: yuan(amount),
        cangguanyuan: '孙丽华',
        cailiaofenlei: name.includes('钢铁') ? '钢材' : '商品混凝土',
      },
    ],
    劳务: [
      '劳务核量',
      {
        banzumingcheng: name,
        benciwanchengjine: yuan(amount),
        heliangren: '黄志明',
        shigongleixing: name.includes('钢筋') ? '钢筋' : '木工',
      },
    ],
    分包: [
      '分包产值',
      {
        fenbaoshang: name,
        querenchanzhi: yuan(amount),
        hetongmingcheng: `${name}分包合同`,
        chanzhiqujiankaishi: date,
        chanzhiqujianjieshu: date,
      },
    ],
  }
  const [app_name, main] = done[side]
  enter(app_name, date, { hetongbianhao: number, ...main })
  enter('付款申请', date, {
    shoukuanfang: name,
    jine: yuan(amount * 0.8),
    yongtu: `${date.slice(0, 7)} ${side}款`,
    fukuanleixing: `${side}款`,
    hetongbianhao: number,
    fujian: [],
  })
  invoice(partner, date, yuan(amount * 0.7))
}

/** The client's month: what was built, planned, invoiced and received. */
function workForClient(
  { title, client }: Project,
  { enter }: Scribe,
  date: string,
  amount: number,
  progress: number,
) {
  enter('产值上报', date, {
    jindumiaoshu: `${date.slice(0, 7)} 形象进度`,
    yuguchanzhi: yuan(amount * 1.04),
    querenchanzhi: yuan(amount),
    dangqianjindu: String(progress),
  })
  enter('资金计划', date, {
    yuefen: date.slice(0, 7),
    benyueyingshoukuan: yuan(amount * 0.85),
    cailiaokuan: yuan(amount * 0.3),
    laowukuan: yuan(amount * 0.2),
    fenbaofei: yuan(amount * 0.1),
    jianjiefei: yuan(amount * 0.02),
    beizhu: '',
  })
  enter('开票申请', date, {
    jiafangdanwei: client,
    fapiaojine: yuan(amount * 0.8),
    shuie: yuan((amount * 0.8 * 0.09) / 1.09),
    fapiaoleixing: '增值税专用发票',
    shuilv: '9%',
  })
  const power = { shoukuanfang: '余杭供电营业所', jine: yuan(amount * 0.01 + 0.1), yongtu: '施工用电' }
  enter('间接费用', date, power)
  enter('付款申请', date, { ...power, fukuanleixing: '其他', fujian: [] })
  enter('项目收入', date, {
    ...incomeValues({ payer: client, amount: yuan(amount * 0.8), day: date, by: clerk }),
    project_name: title,
    zhaiyao: `${date.slice(0, 7)} 进度款`,
  })
}

/** What a large project has beside its monthly business. */
function enterSiteRecords(world: World, { enter }: Scribe, total: number): void {
  const on = (months: number, day: number) => monthsBefore(world, months, day)
  const paper = (title: string, type: 'png' | 'txt', months: number, ziliaoleixing: string) => {
    const content = type === 'png' ? drawing('#cfe3ff') : `${title}（示例）`
    const yijiaoriqi = on(months, 6)
    enter('工程资料', yijiaoriqi, {
      wenjianshuoming: title,
      ziliaoleixing,
      yijiaoren: clerk.username,
      yijiaoriqi,
      yijiaowenjian: [addFile(world, title, type, content)],
    })
  }
  enter('签证补充', on(15, 9), {
    shenqingyuanyin: '软基处理增加水泥搅拌桩',
    shenqingjine: yuan(total * 0.021),
  })
  enter('签证补充', on(9, 17), { shenqingyuanyin: '地下管线迁改', shenqingjine: yuan(total * 0.0125) })
  enter('补充合同', on(10, 12), {
    buchonghetongmingcheng: '止水钢板补充采购',
    buchongjine: yuan(total * 0.01),
    leixing: '材料',
    duifang: '浙江远达钢铁有限公司',
    hetongbianhao: 'CG-01',
  })
  enter('零星支出', on(7, 4), {
    shenqingyuanyinjianshu: '基坑临时排水',
    jineheji: '4860.20',
    leixing: '零星劳务',
    fuzeren: '马永福',
    lianxidianhua: '13900003003',
  })
  enter('零星支出', on(5, 8), {
    shenqingyuanyinjianshu: '临时围挡修补',
    jineheji: '1275.10',
    leixing: '零星材料',
    fuzeren: '孙丽华',
    lianxidianhua: '13800000004',
  })
  enter('结算单', on(4, 20), {
    duifang: '刘大成木工班',
    jiesuanjine: yuan(total * 0.05),
    shendingjine: yuan(total * 0.048),
    leixing: '劳务',
    jiesuanleixing: '过程结算',
  })
  enter('奖罚记录', on(6, 11), { jiangfaleixing: '安全文明施工奖励', jineheji: '2000.00' })
  enter('奖罚记录', on(3, 19), { jiangfaleixing: '高处作业未系安全带处罚', jineheji: '500.00' })
  const answered = (months: number, day: number, reply_content: string) => ({
    reply: { create_time: Date.parse(on(months, day)) / SECOND, reply_content, reply_file: [] },
  })
  const noise = { tousuneirong: '夜间施工噪声扰民', tousuren: '云杉社区居委会', tousuriqi: on(4, 8) }
  enter('投诉登记', on(4, 8), noise, answered(4, 10, '已调整作业时间。'))
  enter('投诉登记', on(2, 15), {
    tousuneirong: '运输车辆带泥上路',
    tousuren: '余杭城管',
    tousuriqi: on(2, 15),
    beitousuren: '刘大成',
    beitousurendianhua: '13900002002',
    fujian: ['#ffe6c7', '#cfe3ff'].map((sky, index) =>
      addFile(world, `路面${index + 1}`, 'png', drawing(sky)),
    ),
  })
  const flaw = { wenti: '侧墙局部蜂窝麻面', buwei: 'K1+120', dengji: '一般', leixing: '质量', zhaopian: [] }
  enter('质量&安全', on(3, 9), flaw, answered(3, 12, '已凿除并修补。'))
  paper('施工组织设计', 'txt', 22, '开工报告')
  paper('招标图纸', 'png', 23, '招标文件')
  paper('分部工程验收记录', 'txt', 5, '竣工资料')
}

const WORKERS = '马永福 钢筋工,刘大成 木工,王建 钢筋工,李强 泥瓦工,何军 架子工,孙伟 木工,陈勇 钢筋工'.split(
  ',',
)

function bringWorkers(world: World, { sn: project_sn }: Project, months: number): void {
  WORKERS.forEach((person, index) => {
    const [username = '', labor_type = ''] = person.split(' ')
    const worker = newWorker(world, {
      project_sn,
      username,
      labor_team_name: index % 2 ? '刘大成木工班' : '马永福钢筋班',
      labor_type,
      work_time: monthsBefore(world, Math.max(months - index * 2, 1), 3),
      ...(index === 6 && { leave_time: monthsBefore(world, 1, 20) }),
    })
    world.workers.push(worker)
  })
}

/** One place with one work, whose progress is reported every month. Projects with parts of their own keep these. */
function reportProgress(world: World, project: Project, months: number, last: number): void {
  const { sn: project_sn, finishedOn, start: plan_start_time, end: plan_finish_time } = project
  if (findConstruction(world, project_sn) || project.title === '东塘河整治工程') return
  const construction: Construction = { project_sn, type: 'custom', types: [], parts: [] }
  world.constructions.push(construction)
  const part = addPart(world, construction, { area_name: '主体结构', userId: clerk.id })
  const plan = { sub_name: '主体施工', acreage: '820', plan_start_time, plan_finish_time }
  const work = addWork(world, part, plan)
  const end = finishedOn ? 100 : 38 + ((Number(project_sn.slice(-2)) * 13) % 50)
  const length = months - last + 1
  for (let index = 0; index < length; index++) {
    const reporting_time = monthsBefore(world, months - index, months === index ? 1 : 25)
    const progress_rate = Math.round((end * (index + 1)) / length)
    addReport(world, work, clerk.id, { progress_rate, reporting_time }, Date.parse(reporting_time))
  }
}

function runProject(world: World, project: Project, place: number): SavedRecord[] {
  const total = [38_600_000, 125_000_000, 21_800_000, 6_400_000][place] ?? 3_000_000 + place * 870_000
  const isLarge = place === 0
  const isAtLoss = project.title === '青岭中学体育馆'
  const { finishedOn } = project
  const begun = monthsSince(world, project.start)
  if (begun === 0) return []

  const pages = scribe(world, project)
  const partners = PARTNERS.slice(0, place < 3 ? 5 : 2).map((partner, index) => ({
    ...partner,
    share: partner.share * (isAtLoss ? 1.5 : place < 3 ? 1 : 2),
    number: `${{ 材料: 'CG', 劳务: 'LW', 分包: 'FB' }[partner.side]}-0${index + 1}`,
  }))
  signContracts(pages, project, total, monthsBefore(world, begun), partners)

  const last = finishedOn ? monthsSince(world, finishedOn) : 0
  const length = begun - last + 1
  for (let months = begun, index = 0; months >= last; months--, index++) {
    // The smaller ones report now and then.
    if ((place > 2 || project.companyId !== QINGLING) && index % 4 !== 0) continue
    const date = monthsBefore(world, months, months < 2 ? 1 : 8)
    const monthly = ((total * 0.7) / length) * sway(index)
    workForClient(project, pages, date, monthly, Math.round((index * 62) / length))
    // This month's payments are still to be made.
    if (months === 0) continue
    for (const partner of partners.filter((_, at) => (at + index) % 2 === 0))
      workWith(pages, partner, date, ((total * partner.share * 1.5) / length) * sway(index + 2))
  }
  if (isLarge) enterSiteRecords(world, pages, total)
  if (place < 3) bringWorkers(world, project, begun)
  world.budgets.push({
    project_sn: project.sn,
    yusuanjine: yuan(total * 0.82),
    chengbenkongzhihongxian: '15',
  })
  reportProgress(world, project, begun, last)
  return pages.entered
}

function monthsSince(world: World, date: string): number {
  const now = new Date(world.now())
  const [year = 0, month = 0] = date.split('-').map(Number)
  return (now.getFullYear() - year) * 12 + now.getMonth() + 1 - month
}

/** All of it is older than the records that are there already. */
export function seedBusiness(world: World): void {
  const entered = world.companies.flatMap(({ id }) =>
    world.projects
      .filter(({ companyId }) => companyId === id)
      .flatMap((project, place) => runProject(world, project, place)),
  )
  world.records.push(...entered.sort((a, b) => b.createdAt - a.createdAt))
}
