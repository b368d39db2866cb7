// What the invoice tab shows: the invoices issued to the client, and those received.
import { CHART_COLORS } from '@/engines/charts'
import { decimalMath, moneyFormat } from '@/lib'
import type { ChartOption, InvoiceOverview, InvoiceSign } from '@/server'

const KINDS: [sign: InvoiceSign, name: string][] = [
  ['material', '材料'],
  ['labor', '劳务'],
  ['sub', '分包'],
  ['other', '其他'],
]

export const invoicePie = ({ pie }: InvoiceOverview): ChartOption => ({
  color: [CHART_COLORS.indigo, CHART_COLORS.sky],
  legend: { orient: 'horizontal', top: 0, right: 0 },
  series: [
    {
      radius: '50%',
      center: ['50%', '60%'],
      data: pie?.[0]?.series ?? [],
      label: { show: true, position: 'outside', fontSize: 14 },
      labelLine: { show: true, length: 8, length2: 5 },
      kwValueFormatter: 'valueFormatterMoney',
      kwLabelValueFormatter: 'valueFormatterMoney',
    },
  ],
})

export function invoiceFigures({ list: { output = {}, income = {} } = {} }: InvoiceOverview) {
  const kinds = KINDS.map(([sign, name]) => {
    const { money, tax, num = 0 } = income.detail?.[sign] ?? {}
    return { sign, name, money: moneyFormat(money), tax: moneyFormat(tax), num }
  })
  return {
    output: { money: moneyFormat(output.money), tax: moneyFormat(output.tax), num: output.num ?? 0 },
    income: {
      money: moneyFormat(income.money),
      tax: moneyFormat(income.tax),
      num: kinds.reduce((sum, { num }) => sum + num, 0),
    },
    kinds,
    /** The tax that is owed: the tax on issued invoices, less the tax on received ones. */
    difference: moneyFormat(decimalMath.sub(output.tax, income.tax)),
  }
}
