// The tabs of those whom the company pays: suppliers, teams and sub-contractors.
import { CHART_COLORS } from '@/engines/charts'
import { groupDigits, type Amount } from '@/lib'
import { projectDetailApi } from '@/server'
import type {
  LaborOverview,
  MaterialOverview,
  PartnerAmountType,
  PartnerRecordsQuery,
  PartnerTotals,
  SubOverview,
} from '@/server'
import type { RecordListName } from '../lists/recordLists'
import type { ProjectHead } from '../pageTypes'
import { trendOption } from '../trendOption'
import type { TabContent } from './dataTabs'
import { pageAddress, yuan, type StatisticsEntry } from './figures'

interface PartnerTab {
  title: string
  chartTitle?: string
  colors: readonly [string, string]
  /** Amounts, each with the title and the name of the list behind it. */
  links: [left: string, amount: Amount, name: string, url: RecordListName][]
  done: [left: string, amount: Amount]
  invoiced: Amount
}

function partnerTab(
  answer: MaterialOverview | LaborOverview | SubOverview,
  { project_sn: sn }: ProjectHead,
  tab: PartnerTab,
): TabContent {
  const { title, chartTitle, colors, links, done, invoiced } = tab
  const { contract_money, pay_money, pay_rate } = answer.total_data ?? {}
  const look = { title: chartTitle, colors, series: { type: 'bar' } } as const
  const sums = [
    ['总合同金额', contract_money],
    done,
    ['发票金额', invoiced],
    ['已付金额', pay_money],
  ] as const
  return {
    title,
    describe: answer.describe ?? {},
    chart: trendOption(answer.progress_trend, look),
    entries: [
      ...links.map(([left, amount, name, url]) => ({
        left,
        right: yuan(amount),
        address: pageAddress('pages/object/prjList', { obj: { name, titleText: title, sn, url } }),
      })),
      ...sums.map(([left, amount]) => ({ left, right: yuan(amount) })),
      { left: '支付比例', right: `${pay_rate ?? ''}%` },
    ],
  }
}

export function materialTab(answer: MaterialOverview, project: ProjectHead): TabContent {
  const { material, supplement, sporadic, total_data, progress_trend } = answer
  return partnerTab(answer, project, {
    title: '供应商合作情况',
    chartTitle: progress_trend?.title,
    colors: [CHART_COLORS.green, CHART_COLORS.slate],
    links: [
      ['合同金额', material, '材料合同列表', 'api_material_lists'],
      ['补充合同金额', supplement, '材料补充合同列表', 'api_material_supplementLists'],
      ['零星采购金额', sporadic, '零星采购金额列表', 'api_material_sporadicLists'],
    ],
    done: ['入库金额', total_data?.storage_money],
    invoiced: total_data?.money,
  })
}

export function laborTab(answer: LaborOverview, project: ProjectHead): TabContent {
  const { labour, supplement, sporadic, total_data } = answer
  return partnerTab(answer, project, {
    title: '班组合作情况',
    chartTitle: '班组合作情况分析图',
    colors: [CHART_COLORS.blue, CHART_COLORS.green],
    links: [
      ['合同金额', labour, '劳务合同列表', 'api_labor_lists'],
      ['补充合同金额', supplement, '劳务补充合同列表', 'api_labor_supplementLists'],
      ['零星用工金额', sporadic, '零星用工金额列表', 'api_labor_sporadicLists'],
    ],
    done: ['核量金额', total_data?.storage_money],
    invoiced: total_data?.money,
  })
}

export function subTab(answer: SubOverview, project: ProjectHead): TabContent {
  const { old_contract_money, bc_contract_money, output, invoice } = answer.total_data ?? {}
  return partnerTab(answer, project, {
    title: '分包商合作情况',
    chartTitle: '分包商合作情况分析图',
    colors: [CHART_COLORS.blue, CHART_COLORS.green],
    links: [
      ['合同金额', old_contract_money, '分包合同列表', 'api_labor_sub_lists'],
      ['补充合同金额', bc_contract_money, '分包补充合同列表', 'api_labor_sub_supplementLists'],
    ],
    done: ['产值确认金额', output],
    invoiced: invoice,
  })
}

/** How the totals of each partner are fetched and named. */
export const PARTNERS = {
  material: {
    title: '供应商合作统计',
    fetch: projectDetailApi.getMaterialStatisticsData,
    pageType: 'cl',
    name: 'supplier',
    done: ['入库金额', 'rukujine', 'rk'],
  },
  labor: {
    title: '班组合作统计',
    fetch: projectDetailApi.getLaborStatisticsData,
    pageType: 'lw',
    name: 'banzu',
    done: ['核量金额', 'heliangjine', 'hl'],
  },
  sub: {
    title: '分包商合作统计',
    fetch: projectDetailApi.getSubStatisticsData,
    pageType: 'fb',
    name: 'fenbaoshang',
    done: ['产值确认金额', 'output', 'cz'],
  },
} as const

export type PartnerKey = keyof typeof PARTNERS
type Line = readonly [left: string, key: keyof PartnerTotals, type: PartnerAmountType]

/** The lines of one partner's panel. An amount of 0 opens no list. */
export function partnerEntries(
  key: PartnerKey,
  partner: PartnerTotals,
  project_sn: string,
  outstanding?: string,
): StatisticsEntry[] {
  const { name, done, pageType } = PARTNERS[key]
  const lines: Line[] = [
    ['合同金额', 'hetongjine', 'ht'],
    done,
    ['结算金额', 'jiesuanjine', 'js'],
    ['已付金额', 'fukuanjine', 'yf'],
    ['收票金额', 'shoupiaojine', 'sp'],
  ]
  const recordsOf = (type: PartnerAmountType): PartnerRecordsQuery => ({
    project_sn,
    type,
    [name]: partner[name],
    ...(type === 'sp' && { hetongbianhao: JSON.stringify(partner.hetongbianhao ?? []) }),
  })
  return [
    ...lines.map(([left, sign, type]) => ({
      left,
      right: groupDigits(partner[sign] as Amount),
      ...(Number(partner[sign]) && {
        address: pageAddress('pages/object/prjList', {
          obj: { name: `${left}列表`, pageType, params: recordsOf(type) },
        }),
      }),
    })),
    { left: '未付金额', right: groupDigits(partner.weifujine), tip: outstanding },
  ]
}
