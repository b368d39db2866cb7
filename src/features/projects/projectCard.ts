// What a project's card says.
import { decimalMath, groupDigits, toDecimal, toFixedCopy, toWan, type Amount } from '@/lib'
import type { ProjectCardLine, ProjectRecord, ProjectTabKey } from '@/server'

interface CardFigure {
  label: string
  text: string
  trend?: 'rising' | 'falling'
  /** The tab of the overview that a tap opens. */
  tab?: ProjectTabKey
}

function lineText(type: ProjectCardLine['type'], value: Amount): string {
  if (type === 'area') return `${value ? groupDigits(value) : 0}㎡`
  if (type === 'money') return value ? groupDigits(value) : '0'
  return value ? String(value) : '暂无数据'
}

export const linesOf = (record: ProjectRecord, option: readonly ProjectCardLine[]) =>
  option.map(({ sign, title, type }) => `${title}：${lineText(type, record[sign] as Amount)}`)

/** The part in percent of the signed amount. */
function shareOf(part: number, signed: Amount): string {
  const isThere = part > 0 && toDecimal(signed)?.gt(0)
  return isThere ? `${toFixedCopy(decimalMath.div(decimalMath.mul(part, 100), signed))}%` : '0%'
}

/** Compares the signed amount with the original contract. A missing amount counts as a fall. */
function trendOf({ hetongzongjine: signed, yuanhetongjine: first }: ProjectRecord): CardFigure['trend'] {
  if (!signed || !first) return 'falling'
  const growth = decimalMath.sub(signed, first)
  if (growth === 0) return undefined
  return growth > 0 ? 'rising' : 'falling'
}

export function figuresOf(record: ProjectRecord): CardFigure[] {
  const { hetongzongjine: signed, chengbenhetong: cost, leijiwanchengchanzhi: output } = record
  const profit = shareOf(signed && cost ? decimalMath.sub(signed, cost) : 0, signed)
  return [
    {
      label: '经营合同金额',
      text: signed ? `￥${toWan(signed)}万` : '0',
      trend: trendOf(record),
      tab: 'contract',
    },
    { label: '动态利润率', text: profit, trend: profit === '0%' ? undefined : 'rising' },
    { label: '完成产值', text: shareOf(Number(output ?? 0), signed) },
    { label: '完成进度', text: `${record.schedule_rate || 0}%`, tab: 'survey' },
  ]
}
