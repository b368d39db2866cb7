import { expect, test } from 'vitest'
import { invoiceTexts, outputTexts, partnerTexts, recordTexts } from './cardTexts'

test.each([
  [
    {
      hetongmingcheng: '钢材合同',
      hetongjine: '6000000.00',
      gongyingshang: '宏达',
      fqr: '赵',
      faqirq: '2024-03-01',
    },
    {
      title: '钢材合同',
      amount: '￥6,000,000.00',
      lines: ['供应商：宏达', '提交人：赵', '发起日期：2024-03-01'],
    },
  ],
  [
    { tousuneirong: '噪声', tousuren: '居委会', fqr: '赵', tousuriqi: '2024-03-02', data_id: '7' },
    { title: '噪声', amount: '', lines: ['提交人：居委会', '投诉日期：2024-03-02'], isMended: true },
  ],
  [{}, { title: '', amount: '', lines: ['提交人：', '发起日期：'], isMended: false }],
])('a record %j', (row, texts) => {
  expect(recordTexts(row)).toMatchObject(texts)
})

test.each([
  ['js', { jiesuanjine: '5000', shendingjine: '' }, '结算金额：5000 审定金额：￥0.00'],
  ['js', { jiesuanleixing: '过程结算', shendingjine: 1234 }, '过程结算 审定金额：￥1,234'],
  ['sp', { laowuhetong: '劳务合同', jine: '0.1234' }, '劳务合同 ￥0.1234'],
  ['yf', { shoukuanfang: '宏达' }, '宏达 付款金额：￥0.00'],
] as const)('behind a partner\'s "%s" stands %j', (type, row, texts) => {
  const { title, amount } = partnerTexts(type, row)
  expect([title, amount].join(' ')).toBe(texts)
})

test('days in seconds are those of the phone, and a stated unit stands after a blank', () => {
  const kaipiaoriqi = Date.parse('2024-01-01T00:00+08:00') / 1000
  expect(invoiceTexts('other', { kaipiaoriqi, xiaoshoufangmc: '甲' })).toMatchObject({
    title: '甲',
    lines: ['发票号：', '税额：', '负责人：', '开票日期：2024-01-01'],
  })
  expect(outputTexts({ yuguchanzhi: '1234', dangqianjindu: 35 })).toMatchObject({
    title: '预估产值：1,234',
    lines: ['确认产值：', '当前进度：35 %', '发起人：', '发起日期：'],
  })
})
