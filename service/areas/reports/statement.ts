// A statement in the older form: texts, lines, charts and one wide table.
import type { StatementBlock, WsTableColumn } from '@/server/types'
import { toWan } from '../../../src/lib/decimal.ts'
import { costsOf, contractOf, fundsOf, totalsOf, type Ledger } from '../projects/figures.ts'
import { sum } from '../projects/books.ts'
import { civil, largest } from './rows.ts'

const money = (key: string, label: string): WsTableColumn => ({
  key,
  label,
  isShow: true,
  isSum: true,
  measureFormat: 'money',
  measureMonad: '元',
})

const COLUMNS: WsTableColumn[] = [
  { key: 'project', label: '项目', isFixed: true, measureFormat: 'site' },
  {
    key: 'isFinished',
    label: '是否竣工',
    isTag: true,
    filter: {
      options: [
        { label: '已竣工', value: 'Y' },
        { label: '在建', value: 'N' },
      ],
    },
  },
  money('first', '原合同金额'),
  money('visa', '签证补充'),
  money('total', '合同总金额'),
  money('output', '完成产值'),
  { key: 'outputRate', label: '完成比例', measureFormat: 'self', measureMonad: '%' },
  money('material', '材料成本'),
  money('labour', '劳务成本'),
  money('sub', '分包成本'),
  money('receipt', '已收款'),
  money('pay', '已付款'),
  { ...money('balance', '结余'), bgColor: '#A85800' },
  { key: 'sn', label: '项目编号', isShow: false },
]

function rowOf(ledger: Ledger) {
  const { sn, title, finishedOn } = ledger.project
  return {
    sn,
    project: title,
    isFinished: finishedOn ? 'Y' : 'N',
    ...contractOf(ledger),
    ...totalsOf(fundsOf(ledger).actual),
    material: sum(costsOf(ledger, '材料')),
    labour: sum(costsOf(ledger, '劳务')),
    sub: sum(costsOf(ledger, '分包')),
  }
}

export function ledgerStatement(ledgers: Ledger[]): StatementBlock[] {
  const rows = ledgers.map(rowOf)
  const top = largest(civil(ledgers)).map(rowOf)
  const names = top.map(({ project }) => project)
  const whole = (key: 'material' | 'labour' | 'sub') => toWan(sum(rows.map((row) => ({ amount: row[key] }))))
  return [
    { element: 'Caption', title: '项目收支情况' },
    { element: 'Text', valueText: `共${rows.length}个项目。金额取自已通过审批的单据，每次打开时重新计算。` },
    {
      element: 'Pillar',
      title: { text: '市政事业部合同与产值' },
      xAxis: { type: 'category', data: names },
      yAxis: [{ type: 'value', axisLabel: { formatter: '{value} 万元' } }],
      series: [
        { name: '合同总金额', type: 'bar', data: top.map(({ total }) => toWan(total)) },
        { name: '完成产值', type: 'line', data: top.map(({ output }) => toWan(output)) },
      ],
    },
    { element: 'Linellae', lineType: 'dashed', color: '#5B8FF9' },
    {
      element: 'Pie',
      title: { text: '成本构成' },
      series: [
        {
          type: 'pie',
          kwValueFormatter: 'valueFormatterWan',
          data: [
            { name: '材料', value: whole('material') },
            { name: '劳务', value: whole('labour') },
            { name: '分包', value: whole('sub') },
          ],
        },
      ],
    },
    { element: 'Linellae', lineType: 'double', color: '#5AD8A6', isOverstriking: true },
    {
      element: 'Rank',
      title: { text: '市政事业部收款(万元)' },
      xAxis: { type: 'value' },
      yAxis: { data: names },
      series: [{ name: '已收款', type: 'bar', data: top.map(({ receipt }) => toWan(receipt)) }],
    },
    {
      element: 'Tabulated',
      title: { text: '收支明细' },
      head: COLUMNS,
      body: rows,
      serial: { isSerial: true },
    },
  ]
}
