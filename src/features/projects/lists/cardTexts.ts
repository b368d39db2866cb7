// What the card of a record says, for each kind of list. The records come with the fields of their applications, and any
// of them may be missing.
import { getLocalTime, groupDigits, textOf } from '@/lib'
import type { InvoiceSign, PartnerAmountType, ProjectListRow } from '@/server'

export interface CardTexts {
  title: string
  amount?: string
  color?: 'green' | 'orange'
  /** Short lines stand side by side, two in a row. */
  lines: string[]
  /** The problem that the record is about has been solved. */
  isMended?: boolean
}

type Row = Partial<ProjectListRow>

const firstOf = (row: Row, ...signs: string[]) => signs.map((sign) => textOf(row[sign])).find(Boolean) ?? ''

const yuan = (amount: string) => amount && `￥${groupDigits(amount)}`

const PARTNERS = { gongyingshang: '供应商', fenbaoshang: '分包商', banzumingcheng: '班组名称' }

export function recordTexts(row: Row): CardTexts {
  const partner = Object.entries(PARTNERS).find(([sign]) => row[sign])
  const by = firstOf(row, 'sign_uname', 'dengjiren', 'tousuren', 'fqr', 'shenqingren')
  const on = firstOf(row, 'sign_date', 'dengjiriqi', 'tousuriqi', 'faqirq', 'shenqingriqi')
  return {
    title: firstOf(
      row,
      ...['title', 'hetongmingcheng', 'wentimiaoshu', 'qingkuangshuoming', 'tousuneirong', 'jiangfaleixing'],
      ...['buchonghetongmingcheng', 'xieyimingcheng', 'shenqingyuanyin', 'shenqingyuanyinjianshu'],
    ),
    amount: yuan(
      firstOf(
        row,
        ...['contract_money', 'hetongjine', 'shenqingjine', 'buchongjine', 'caigoujine', 'jineheji'],
      ),
    ),
    lines: [
      ...(partner ? [`${partner[1]}：${firstOf(row, partner[0])}`] : []),
      `提交人：${by}`,
      `${row.tousuriqi ? '投诉日期' : '发起日期'}：${on}`,
    ],
    isMended: Boolean(row.data_id),
  }
}

/** The records behind one amount of a partner. */
export function partnerTexts(type: PartnerAmountType, row: Row): CardTexts {
  const of = (sign: string) => firstOf(row, sign)
  const amountOf = (sign: string) => yuan(of(sign) || '0.00')
  const registered = [`登记人：${of('dengjiren')}`, `登记日期：${of('dengjiriqi')}`]
  const applied = [`申请人：${of('shenqingren')}`, `申请日期：${of('shenqingriqi')}`]
  const settled = of('jiesuanjine') && `结算金额：${of('jiesuanjine')}`
  const texts: Record<PartnerAmountType, CardTexts> = {
    ht: { title: of('hetongmingcheng'), amount: amountOf('hetongjine'), lines: registered },
    hl: { title: `核量人：${of('heliangren')}`, amount: amountOf('benciwanchengjine'), lines: applied },
    rk: {
      title: `仓管员：${of('cangguanyuan')}`,
      amount: amountOf('bencirukujine'),
      lines: [`入库人：${of('rukuren')}`, `入库时间：${of('rukushijian')}`],
    },
    js: {
      title: of('jiesuanleixing') || settled,
      amount: `审定金额：${amountOf('shendingjine')}`,
      lines: registered,
    },
    yf: { title: of('shoukuanfang'), amount: `付款金额：${amountOf('fukuanjine')}`, lines: applied },
    sp: {
      title: firstOf(row, 'caigouhetong', 'laowuhetong', 'fenbaohetong'),
      amount: amountOf('jine'),
      lines: [`销售方：${of('xiaoshoufangmc')}`, `开票日期：${of('kaipiaoriqi')}`],
    },
    cz: {
      title: of('hetongmingcheng'),
      amount: amountOf('querenchanzhi'),
      lines: [
        `产值区间：${of('chanzhiqujiankaishi')} ~ ${of('chanzhiqujianjieshu')}`,
        `上报人：${of('shangbaoren')}`,
        `确认日期：${of('querenriqi')}`,
      ],
    },
  }
  return texts[type]
}

const CONTRACTS = {
  material: 'caigouhetong',
  labor: 'laowuhetong',
  sub: 'fenbaohetong',
  other: 'xiaoshoufangmc',
}

export function invoiceTexts(sign: InvoiceSign | 'output', row: Row): CardTexts {
  const of = (key: string) => firstOf(row, key)
  if (sign === 'output')
    return {
      title: of('fapiaoleixing'),
      amount: yuan(of('fapiaojine')),
      lines: [
        `开票公司：${of('jiafangdanwei')}`,
        `税率：${of('shuilv')}`,
        `税额：${yuan(of('shuie'))}`,
        `申请人：${of('shenqingren')}`,
        `开票日期：${of('shenqingriqi')}`,
      ],
    }
  const day = of('kaipiaoriqi')
  return {
    title: of(CONTRACTS[sign]),
    amount: yuan(of('jine')),
    lines: [
      ...(sign === 'other' ? [] : [`开票公司：${of('xiaoshoufangmc')}`]),
      `发票号：${of('fapaiohaoma')}`,
      `税额：${yuan(of('shuie'))}`,
      `负责人：${of('fzr')}`,
      `开票日期：${day && getLocalTime(day)}`,
    ],
  }
}

export function outputTexts(row: Row): CardTexts {
  const of = (key: string) => firstOf(row, key)
  return {
    title: `预估产值：${groupDigits(of('yuguchanzhi'))}`,
    lines: [
      `确认产值：${groupDigits(of('querenchanzhi'))}`,
      `当前进度：${of('dangqianjindu')} %`,
      `发起人：${of('shangbaorenyuan')}`,
      `发起日期：${of('dengjiriqi')}`,
    ],
  }
}

/** For payments that were received or made, and for planned ones. */
export const FUND_TEXTS = {
  income: (row) => ({
    title: firstOf(row, 'gongchengkuanleixing'),
    amount: yuan(firstOf(row, 'laikuanjine')),
    color: 'green',
    lines: [
      `来款单位：${firstOf(row, 'laikuandanwei')}`,
      `备注：${firstOf(row, 'zhaiyao')}`,
      `记账日期：${firstOf(row, 'laikuanriqi')}`,
    ],
  }),
  pay: (row) => ({
    title: firstOf(row, 'fukuanleixing'),
    amount: yuan(firstOf(row, 'fukuanjine')),
    color: 'orange',
    lines: [
      `收款方：${firstOf(row, 'shoukuanfang')}`,
      `申请日期：${firstOf(row, 'shenqingriqi')}`,
      `备注：${firstOf(row, 'fukuanshuoming')}`,
    ],
  }),
  sporadic: (row) => ({
    title: firstOf(row, 'type'),
    amount: yuan(firstOf(row, 'pay_money')),
    color: 'orange',
    lines: [
      `负责人：${firstOf(row, 'fuzeren')}`,
      `联系电话：${firstOf(row, 'lianxidianhua')}`,
      `申请日期：${firstOf(row, 'shenqingriqi')}`,
    ],
  }),
  plannedIncome: (row) => ({
    title: firstOf(row, 'yujihuikuanshijian'),
    amount: yuan(firstOf(row, 'benyueyingshoukuan')),
    color: 'green',
    lines: [`备注：${firstOf(row, 'beizhu')}`, `上报日期：${firstOf(row, 'shangbaoriqi')}`],
  }),
  plannedPay: (row) => ({
    title: firstOf(row, 'yuefen'),
    amount: yuan(firstOf(row, 'dangyuexiaoji')),
    color: 'orange',
    lines: [
      `材料费：${groupDigits(firstOf(row, 'cailiaokuan'))}`,
      `劳务费：${groupDigits(firstOf(row, 'laowukuan'))}`,
      `分包费：${groupDigits(firstOf(row, 'fenbaofei'))}`,
      `间接费：${groupDigits(firstOf(row, 'jianjiefei'))}`,
      `备注：${firstOf(row, 'beizhushuoming')}`,
      `申请日期：${firstOf(row, 'shenqingriqi')}`,
    ],
  }),
} satisfies Record<string, (row: Row) => CardTexts>
