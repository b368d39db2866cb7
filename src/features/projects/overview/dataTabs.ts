// One function for each data tab of the overview: from the server's answer to all that the tab shows.
import { CHART_COLORS } from '@/engines/charts'
import { decimalMath, toFixedCopy, type Amount } from '@/lib'
import type { ChartOption, Descriptions, ProjectCost, ProjectFund, ProjectOperation } from '@/server'
import type { Address } from '@/shell'
import type { ProjectHead } from '../pageTypes'
import { trendOption } from '../trendOption'
import { detailsOf } from '../lists/recordAddress'
import { pageAddress, wan, yuan, type FigureCard, type StatisticsEntry } from './figures'

export interface TabContent {
  title: string
  describe: Descriptions
  chart: ChartOption
  /** Row by row. */
  cards?: FigureCard[][]
  button?: { text: string; address: Address }
  entries?: StatisticsEntry[]
}

/** A card with the explanation of its figure, if the server has sent one. */
function card(name: string, val: string, content?: string, own: Partial<FigureCard> = {}): FigureCard {
  const subject = name.replace('(万元)', '')
  return {
    val,
    bottom: name,
    questions: content ? { title: `什么是${subject}`, content } : undefined,
    ...own,
  }
}

const fundsOf = ({ project_sn: sn, project_name: proName }: ProjectHead) => ({ sn, proName })

export function visaList({ project_sn: sn, project_name: titleText }: ProjectHead): Address {
  const obj = { name: '补充与签证', titleText, sn, url: 'api_project_operate_detail' as const }
  return pageAddress('pages/object/prjList', { obj })
}

export function costTab(answer: ProjectCost, project: ProjectHead): TabContent {
  const { echart, describe = {}, cost_warn_red: red, dynamic_profit_rate: profit } = answer
  const margin = decimalMath.sub(profit, red)
  const warning = card('警戒值', `${margin}%`, '动态利润率-成本控制红线=警戒值。', { color: 'red' })
  return {
    title: '成本控制及利润情况',
    describe,
    chart: trendOption(echart, {
      title: '实际成本走势图',
      colors: (type) => (type === 'line' ? CHART_COLORS.red : CHART_COLORS.azure),
      series: { smooth: false },
    }),
    cards: [
      [
        card('预算成本(万元)', wan(answer.budget_cost), describe.budget),
        card('预算利润率', `${answer.budget_profit_rate ?? ''}%`, describe.budget_profit),
        card('成本控制红线', `${red ?? ''}%`, describe.budget_red, { color: 'orange' }),
      ],
      [
        card('实际成本(万元)', wan(answer.actual_cost), describe.actual),
        card('动态利润率', `${profit ?? ''}%`, describe.dynamic_profit),
        ...(margin < 0 ? [warning] : []),
      ],
    ],
    button: { text: '查看详情', address: pageAddress('pages/object/prjCostdetails', fundsOf(project)) },
  }
}

export function fundTab(answer: ProjectFund, project: ProjectHead): TabContent {
  const { echart, describe = {}, total_balance: planned, balance: actual } = answer
  const amount = (
    name: string,
    key: 'plan_total_receipt' | 'total_receipt' | 'plan_total_pay' | 'total_pay',
  ) => card(`${name}(万元)`, answer[key] ? wan(answer[key]) : '￥0', describe[key])
  const colorOf = (value: Amount) => (Number(value ?? NaN) >= 0 ? 'green' : 'orange')
  const difference = decimalMath.sub(actual, planned)
  return {
    title: '资金使用情况',
    describe,
    chart: trendOption(echart, {
      title: '月度资金走势图',
      colors: [CHART_COLORS.blue, CHART_COLORS.green],
      series: { smooth: false },
    }),
    cards: [
      [amount('计划收款金额', 'plan_total_receipt'), amount('实际收款金额', 'total_receipt')],
      [amount('计划付款金额', 'plan_total_pay'), amount('实际付款金额', 'total_pay')],
      [
        card('计划资金结余', planned ? yuan(planned) : '￥0', describe.total_balance, {
          color: colorOf(planned),
          address: pageAddress('pages/object/prjCapita', { ...fundsOf(project), type: 'history' }),
          isButton: true,
        }),
        card('实际资金结余', yuan(toFixedCopy(actual)), describe.balance, {
          color: colorOf(actual || 0),
          address: pageAddress('pages/object/prjCapita', fundsOf(project)),
          isButton: true,
        }),
      ],
      [
        card('资金差额', yuan(toFixedCopy(difference)), '实际资金结余 - 计划资金结余', {
          color: difference < 0 ? 'red' : undefined,
        }),
      ],
    ],
  }
}

export function contractTab(
  { echart, describe = {}, data = {} }: ProjectOperation,
  project: ProjectHead,
): TabContent {
  const { contract } = data
  const chart = trendOption(echart, {
    title: '合同金额走势图',
    colors: [CHART_COLORS.green, CHART_COLORS.pink],
    series: { type: 'bar', stack: 'one' },
  })
  return {
    title: '合同经营情况',
    describe,
    chart: { ...chart, legend: { data: echart?.series?.map(({ name }) => name).reverse() } },
    cards: [
      [
        card('合同金额(万元)', wan(data.contract_money), describe.contract_money, {
          ...(contract?.id && { color: 'blue', address: detailsOf(contract) }),
        }),
        card('签证及补充(万元)', wan(data.visa_money), describe.visa_money, {
          color: 'blue',
          address: visaList(project),
        }),
        card('合同总金额(万元)', wan(data.total_contract_money), describe.total_contract_money),
      ],
      [
        card('进度比例', `${data.schedule_rate ?? ''}%`, describe.schedule_rate),
        card('累计产值完成', `${data.finish_output_rate ?? ''}%`, describe.output_rate),
        card('累计完成产值(万元)', wan(data.finish_output), describe.total_output, {
          color: 'blue',
          address: pageAddress('pages/object/prjOutput', fundsOf(project)),
        }),
      ],
    ],
  }
}
