// What budget monitoring makes of its figures: the ratios, and which amounts give a warning. The subjects of a group and
// the group as a whole are shown by the same fields.
import { amountOf, sumOfAmounts, textOf, toDecimal, toFixedCopy, type Amount } from '@/lib'
import type { CostGroup, FormField, MonitoredCost, RecordValues, Tolerances } from '@/server'

type Warning = 'green' | 'yellow' | 'red'

export const COST_GROUPS: Record<CostGroup, string> = {
  sub: '分包',
  labor: '劳务',
  material: '材料',
  other: '间接费',
}

/** Green up to `base`, yellow up to `tolerance` percent above it, else red. */
export function warningOf(base: Amount, amount: Amount, tolerance: Amount): Warning {
  const whole = amountOf(base)
  const excess = amountOf(amount).minus(whole)
  if (excess.lte(0)) return 'green'
  if (whole.eq(0)) return 'red'
  const isTolerated =
    tolerance == null || tolerance === '' || excess.times(100).lte(whole.times(amountOf(tolerance)))
  return isTolerated ? 'yellow' : 'red'
}

/** `part` in percent of `whole`, with two decimals. 0.00 if `whole` is 0. */
export function ratioOf(part: Amount, whole: Amount): string {
  const base = amountOf(whole)
  return toFixedCopy(base.eq(0) ? base : amountOf(part).times(100).div(base))
}

const sumOf = (costs: readonly MonitoredCost[], key: keyof MonitoredCost) =>
  sumOfAmounts(costs.map((cost) => cost[key]))

/** All subjects of a group together. */
export const totalOf = (costs: readonly MonitoredCost[]): MonitoredCost => ({
  xiaoji: sumOf(costs, 'xiaoji'),
  zhanhetongbili: sumOf(costs, 'zhanhetongbili'),
  contract_money: sumOf(costs, 'contract_money'),
  pay_money: sumOf(costs, 'pay_money'),
})

const readOnly = { field_sign: 'no', status: '0', isRequired: '0', isHidden: false } as const

const money = (id: string, title: string, value: Amount, customClass = ''): FormField => ({
  ...readOnly,
  element: 'Money',
  id,
  title,
  value,
  customClass,
  unit: '￥',
  thousandth: true,
  rmb: false,
})

const line = (id: string, title: string, value: Amount, suffix?: string): FormField => ({
  ...readOnly,
  element: 'Textbox',
  id,
  title,
  value,
  suffix,
})

const percent = (id: string, title: string, value: Amount) => line(id, title, value, '%')

export const caption = (id: string, title: string): FormField => ({
  element: 'Caption',
  id,
  field_sign: id,
  title,
})

const LINES = { xiangmumingcheng: '项目名称', hetongmingcheng: '合同名称', xiangmuguishu: '项目归属' }
const AMOUNTS = {
  hetongzongjine: '总合同金额',
  yuanhetongjine: '原合同金额',
  buchonghetongjine: '补充合同金额',
  qianzhengjine: '签证金额',
  yusuanjine: '预算金额',
}
const PAID = {
  leijishoukuanjine: '累计收款金额',
  leijiyifujine: '累计已付金额',
  xiangmukeyongyue: '项目可用余额',
}

/** What is known of the project as a whole. */
export function projectFields(common: RecordValues = {}): FormField[] {
  const fieldsOf = (titles: Record<string, string>, make: typeof line | typeof money) =>
    Object.entries(titles).map(([id, title]) => make(id, title, textOf(common[id])))
  return [
    caption('jbxx', '基本信息'),
    ...fieldsOf(LINES, line),
    ...fieldsOf(AMOUNTS, money),
    line('jishuifangshi', '计税方式', textOf(common.jishuifangshi)),
    percent('shuilv', '税率', textOf(common.shuilv)),
    ...fieldsOf(PAID, money),
    caption('jkxq', '监控详情'),
  ]
}

/** The fields of one subject, or of a whole group. `contractTotal` is what the client pays. */
export function costFields(
  group: CostGroup,
  { xiaoji, zhanhetongbili, contract_money, pay_money }: MonitoredCost,
  { contractTotal, tolerances = {} }: { contractTotal?: Amount; tolerances?: Tolerances },
): FormField[] {
  const hasContracts = group !== 'other'
  const hasBudget = group !== 'sub'
  const base = hasContracts ? contract_money : xiaoji
  const difference = toFixedCopy(amountOf(base).minus(amountOf(pay_money)))
  const share = hasBudget ? toFixedCopy(amountOf(zhanhetongbili)) : ratioOf(contract_money, contractTotal)
  const contractWarning = hasBudget ? warningOf(xiaoji, contract_money, tolerances.contract_money) : ''

  const budget = money('xiaoji', '预算金额', xiaoji)
  const contracts = money('contract_money', '合同金额', contract_money, contractWarning)
  const shareField = percent('zhanhetongbili', '占总合同比例', share)
  return [
    ...(hasBudget ? [budget, shareField] : [contracts, shareField]),
    ...(hasBudget && hasContracts
      ? [contracts, percent('c_x', '占预算比例', ratioOf(contract_money, xiaoji))]
      : []),
    money('pay_money', '已付金额', pay_money, warningOf(base, pay_money, tolerances.pay_money)),
    percent('yfkbl', '已付款比例', ratioOf(pay_money, base)),
    money('ce', '差额', difference, toDecimal(difference)?.lt(0) ? 'red' : ''),
  ]
}
