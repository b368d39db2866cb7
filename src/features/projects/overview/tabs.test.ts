import { expect, test } from 'vitest'
import type { PartnerTotals, ProjectSurvey } from '@/server'
import { costRows } from './costRows'
import { contractTab, costTab, fundTab, type TabContent } from './dataTabs'
import { invoiceFigures } from './invoices'
import { laborTab, materialTab, partnerEntries, subTab } from './partnerTabs'
import { outputChart, progressChart, surveyFigures, surveyPeriods } from './survey'

const project = { project_sn: 'A', project_name: '甲&乙' }
const rest = { echart: { xAxis: [], series: [] }, describe: {} }

const cardsOf = ({ cards = [] }: TabContent) =>
  cards.flat().map(({ bottom, val, color = '' }) => `${bottom} ${val} ${color}`.trim())

test.each([
  [12.5, 15, '警戒值 -2.5% red'],
  ['5.1', '8.3', '警戒值 -3.2% red'],
  [15, 15, '动态利润率 15%'],
])(
  'a profit of %j % with its limit at %j ends in the card "%s"',
  (dynamic_profit_rate, cost_warn_red, last) => {
    const answer = { ...rest, dynamic_profit_rate, cost_warn_red }
    expect(cardsOf(costTab(answer, project)).at(-1)).toBe(last)
  },
)

test.each([
  [
    { balance: -1200, total_balance: 800, total_pay: '15000.00' },
    [
      '计划收款金额(万元) ￥0',
      '实际收款金额(万元) ￥0',
      '计划付款金额(万元) ￥0',
      '实际付款金额(万元) ￥1.50',
      '计划资金结余 ￥800 green',
      '实际资金结余 ￥-1,200.00 orange',
      '资金差额 ￥-2,000.00 red',
    ],
  ],
  [
    { balance: '0.30', total_balance: '0.10' },
    ['计划资金结余 ￥0.10 green', '实际资金结余 ￥0.30 green', '资金差额 ￥0.20'],
  ],
  [{}, ['计划资金结余 ￥0 orange', '实际资金结余 ￥0.00 green', '资金差额 ￥0.00']],
])('funds of %j', (answer, cards) => {
  expect(cardsOf(fundTab({ ...rest, ...answer }, project))).toEqual(expect.arrayContaining(cards))
})

test('without a contract there is nothing behind its amount; its series are stacked', () => {
  const echart = { xAxis: ['1月'], series: ['合同', '签证'].map((name) => ({ name, data: ['15000', 0] })) }
  const { cards, chart } = contractTab({ ...rest, echart, data: {} }, project)
  expect(cards?.[0]?.[0]).toMatchObject({ val: '￥0.00' })
  expect(cards?.[0]?.[0]).not.toHaveProperty('address')
  expect(chart).toMatchObject({
    legend: { data: ['签证', '合同'] },
    series: [{ data: ['1.50', '0.00'], stack: 'one', color: '#5AD8A6' }, { color: '#FF99C3' }],
  })
})

const costs = {
  budget_cost: 1e4,
  budget_profit_rate: 2,
  cost_warn_red: 3,
  actual_cost: 4e4,
  dynamic_profit_rate: 5,
}
const contracts = {
  contract_money: 1e4,
  visa_money: 2e4,
  total_contract_money: 3e4,
  schedule_rate: 4,
  finish_output_rate: 5,
  finish_output: 6e4,
}
const total_data = { contract_money: 1, pay_money: 2, pay_rate: 3, storage_money: 4, money: 5 }
const partners = { material: 6, labour: 6, supplement: 7, sporadic: 8, total_data }
const subs = {
  total_data: { ...total_data, old_contract_money: 6, bc_contract_money: 7, output: 8, invoice: 9 },
}

test.each([
  [costTab(costs, project), '￥1.00 2% 3% ￥4.00 5%'],
  [contractTab({ data: contracts }, project), '￥1.00 ￥2.00 ￥3.00 4% 5% ￥6.00'],
  [materialTab(partners, project), '￥6 ￥7 ￥8 ￥1 ￥4 ￥5 ￥2 3%'],
  [laborTab(partners, project), '￥6 ￥7 ￥8 ￥1 ￥4 ￥5 ￥2 3%'],
  [subTab(subs, project), '￥6 ￥7 ￥1 ￥8 ￥9 ￥2 3%'],
])('each amount stands in its own place: $title', ({ cards = [], entries = [] }, amounts) => {
  const shown = [...cards.flat().map(({ val }) => val), ...entries.map(({ right }) => right)]
  expect(shown.join(' ')).toBe(amounts)
})

test("a partner's amount leads to its records unless there is none", () => {
  const partner: PartnerTotals = {
    banzu: '木工班',
    hetongjine: '6000000.00',
    fukuanjine: '0.00',
    shoupiaojine: 5,
  }
  const entries = partnerEntries('labor', partner, 'A', '说明')
  const types = entries.map(({ left, right, address }) => [
    left,
    right,
    (address?.query.obj as { params: object } | undefined)?.params,
  ])
  const params = { project_sn: 'A', banzu: '木工班' }
  expect(types).toEqual([
    ['合同金额', '6,000,000.00', { ...params, type: 'ht' }],
    ['核量金额', '', undefined],
    ['结算金额', '', undefined],
    ['已付金额', '0.00', undefined],
    ['收票金额', '5', { ...params, type: 'sp', hetongbianhao: '[]' }],
    ['未付金额', '', undefined],
  ])
})

const survey = {
  ...rest,
  project_safety: '2/7',
  project_quality: '0/7',
  project_complain: '0/0',
  kaigongriqi: '2024-01-01',
  jungongriqi: '2024-12-31',
  contract_time: 365,
} as unknown as ProjectSurvey

test('what is still open on site stands out', () => {
  const shown = surveyFigures(survey, project).flatMap(({ label, open, text }) =>
    text.includes('/') ? [[label, open, text]] : [],
  )
  expect(shown).toEqual([
    ['安全文明施工', 2, '/7'],
    ['施工质量检查', undefined, '0/7'],
    ['投诉明细', undefined, '0/0'],
  ])
})

test.each([
  [{ finish_status: 0, delay: 5 }, ['2024-01-01至2024-12-31 (365天)', '~至~ (0天)', '未竣工  (已延期5天)']],
  [{ finish_status: '1', jungongriqi: '' }, ['无', '~至~ (0天)', '竣工 ']],
  [{ kaigongriqi: '' }, []],
])('periods with %j', (own, texts) => {
  expect(surveyPeriods({ ...survey, ...own }).map(({ right }) => right)).toEqual(texts)
})

test('as soon as one curve begins at zero, all months move by one', () => {
  const series = [
    { name: '对甲', data: [3, 5] },
    { name: '对乙', data: [] },
  ]
  const { option } = outputChart({ echart: { xAxis: ['1月', '2月'], series } })
  expect(option).toMatchObject({
    xAxis: [{ data: ['', '1月', '2月'] }],
    series: [{ data: [0, 3, 5] }, { data: [] }],
  })
})

test('sums are exact', () => {
  const month = { key: ['钢筋', '木工'], value: [0.1, 0.2], total: [1234.5, '0'] }
  expect(costRows({ echart: rest.echart, month })).toMatchObject([
    { month: '￥0.1', total: '￥1,234.5' },
    { month: '￥0.2', total: '￥0' },
    { month: '￥0.3', total: '￥1,234.5' },
  ])
  expect(costRows({ echart: rest.echart, month: { key: [], value: [], total: [] } })).toEqual([])
})

test('missing invoices count as none, and a tax difference may be negative', () => {
  const detail = { material: { num: 3 }, labor: { num: 0 }, sub: { num: 2 } }
  const figures = invoiceFigures({ list: { output: { tax: '0.10' }, income: { tax: '0.40', detail } } })
  expect(figures).toMatchObject({
    output: { money: '0.00', num: 0 },
    income: { num: 5 },
    difference: '-0.30',
  })
})

test('an answer may lack anything', () => {
  const shapes = [costTab, fundTab, contractTab, materialTab, laborTab, subTab, surveyFigures]
  for (const shape of shapes) expect(JSON.stringify(shape({}, project))).not.toContain('undefined')
  expect([progressChart({}), outputChart({}).option]).toMatchObject([{ series: [] }, { series: [] }])
})
