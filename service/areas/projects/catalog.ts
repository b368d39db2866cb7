// The project list, and the totals of all projects that a filter finds.
import type { ProjectCardLine, ProjectCatalog, ProjectRecord, ProjectTotalsData, Trend } from '@/server/types'
import { oneOf, paged, Refusal, signedInUser, text, texts, type Answers, type Call } from '../../call.ts'
import { groupBy, pick, sum, type Entry } from './books.ts'
import { contractOf, ledgersOf, partnerContracts, progressOf, signedOn, type Ledger } from './figures.ts'
import { seesProjects } from './rights.ts'
import { amountsBy, trendOf } from './trends.ts'
import { projectOf } from './world.ts'

const BUILDING_TYPES = ['住宅', '市政工程', '教育建筑', '水利工程', '工业厂房', '商业综合体']
const PAGE_SIZE = 10

const LINES: ProjectCardLine[] = [
  { sign: 'jianshedanwei', title: '建设单位', type: 'text', line: 1 },
  { sign: 'xiangmuguishu', title: '项目归属', type: 'text' },
  { sign: 'jianzhuleixing', title: '建筑类型', type: 'text' },
  { sign: 'jianzhumianji', title: '建筑面积', type: 'area' },
  { sign: 'qianzhengjine', title: '签证', type: 'money' },
]

/** Each condition holds only where the call names it. */
function foundLedgers(call: Call): Ledger[] {
  const { fields, world } = call
  const finish = oneOf(call, 'finish', [0, 1])
  const types = fields.jianzhuleixing === undefined ? BUILDING_TYPES : texts(call, 'jianzhuleixing')
  const wanted = (name: string) => (fields[name] === undefined ? '' : text(call, name))
  const [from, to] = [wanted('start_time'), wanted('end_time')]
  if (!seesProjects(call)) return []
  return ledgersOf(world, signedInUser(call).currentCompanyId).filter((ledger) => {
    const { type, client, owner, title, finishedOn } = ledger.project
    const signed = signedOn(ledger)
    return (
      (finishedOn ? 1 : 0) === finish &&
      types.includes(type) &&
      client.includes(wanted('jianshedanwei')) &&
      owner.includes(wanted('xiangmuguishu')) &&
      title.includes(wanted('project_name')) &&
      (!from || signed >= from) &&
      (!to || (signed !== '' && signed <= to))
    )
  })
}

function recordOf(ledger: Ledger): ProjectRecord {
  const { sn, title, client, type, owner, area, isExample } = ledger.project
  const { first, visa, total, output } = contractOf(ledger)
  const isSigned = pick(ledger.books, 'contract').length > 0
  return {
    project_sn: sn,
    project_name: title,
    example: isExample && 1,
    jianshedanwei: client,
    xiangmuguishu: owner,
    jianzhuleixing: type,
    jianzhumianji: area,
    qianzhengjine: Number(visa) ? visa : '',
    ...(isSigned && { hetongzongjine: total, yuanhetongjine: first }),
    chengbenhetong: partnerContracts(ledger),
    leijiwanchengchanzhi: output,
    schedule_rate: progressOf(ledger).total_rate,
  }
}

const entriesOf = (ledgers: Ledger[], deeds: Parameters<typeof pick>[1]) =>
  ledgers.flatMap(({ books }) => pick(books, deeds))

/** The shares of the entries' sum, by the building type of their projects. */
function pieOf(ledgers: Ledger[], deeds: Parameters<typeof pick>[1]): ProjectTotalsData['pie'] {
  const series = [...groupBy(ledgers, ({ project }) => project.type)].map(([name, group]) => ({
    name,
    value: sum(entriesOf(group, deeds)),
  }))
  return { series, total: sum(entriesOf(ledgers, deeds)) }
}

const inYear = (entries: Entry[], year: string) => entries.filter(({ date }) => date.startsWith(year))

function monthsOfYear(year: string, signed: Entry[], output: Entry[]): Trend & { title: string } {
  const months = Array.from({ length: 12 }, (_, index) => `${year}-${String(index + 1).padStart(2, '0')}`)
  const series = [
    { name: '签约金额', data: amountsBy(months, signed) },
    { name: '完成产值', data: amountsBy(months, output) },
  ]
  return { title: '月度经营情况', xAxis: months.map((month) => `${Number(month.slice(5))}月`), series }
}

function departmentsOfYear(year: string, ledgers: Ledger[]): ProjectTotalsData['depart'] {
  const owners = [...groupBy(ledgers, ({ project }) => project.owner)]
  const sums = (deeds: Parameters<typeof pick>[1]) =>
    owners.map(([, group]) => sum(inYear(entriesOf(group, deeds), year)))
  return {
    title: '部门经营情况',
    yAxis: owners.map(([name]) => name),
    series: [
      { name: '签约金额', data: sums(['contract', 'visa']) },
      { name: '完成产值', data: sums('output') },
    ],
  }
}

export const catalogAnswers: Answers = {
  'GET /api/project_catalog/list'(call) {
    const found = foundLedgers(call)
    const { list, last_page } = paged(call, found, PAGE_SIZE)
    return {
      data: {
        total: {
          total_contract: sum(entriesOf(found, ['contract', 'visa'])),
          total_finish: sum(entriesOf(found, 'output')),
        },
        content: { list: list.map(recordOf), last_page },
        config: {
          build_type: BUILDING_TYPES.map((dict_label) => ({ id: dict_label, dict_label })),
          option: LINES,
        },
      } satisfies ProjectCatalog,
    }
  },

  'GET /api/project_catalog/contract'(call) {
    const found = foundLedgers(call)
    const type = oneOf(call, 'type', ['', 'month', 'depart'])
    const year = text(call, 'year')
    const [signed, output] = [entriesOf(found, ['contract', 'visa']), entriesOf(found, 'output')]
    return {
      data: {
        line: trendOf({ 合同签约: signed }, { type: 'line' }),
        pie: pieOf(found, ['contract', 'visa']),
        ...(type !== 'depart' && { month: monthsOfYear(year, signed, output) }),
        ...(type !== 'month' && { depart: departmentsOfYear(year, found) }),
      } satisfies ProjectTotalsData,
    }
  },

  'GET /api/project_catalog/output'(call) {
    const found = foundLedgers(call)
    const output = entriesOf(found, 'output')
    return {
      data: {
        line: trendOf({ 完成产值: output }, { type: 'line' }),
        pie: pieOf(found, 'output'),
      } satisfies ProjectTotalsData,
    }
  },

  'POST /api/project_catalog/close'(call) {
    const project = projectOf(call)
    if (!project.isExample) throw new Refusal('只能关闭示例项目')
    call.world.projects = call.world.projects.filter((held) => held !== project)
    return { msg: '示例项目已关闭' }
  },
}
