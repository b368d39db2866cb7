// What the overview shows of a project, and where a tap on it leads.
import { groupDigits, toWan, type Amount } from '@/lib'
import type { Address, PagePath, QueryOf } from '@/shell'

export interface FigureCard {
  val: string
  color?: 'blue' | 'red' | 'orange' | 'green'
  bottom: string
  questions?: { title: string; content: string }
  address?: Address
  isButton?: boolean
}

export interface StatisticsEntry {
  left: string
  right: string
  tip?: string
  color?: 'red' | 'green'
  address?: Address
}

/** An address whose query is checked. */
export const pageAddress = <Path extends PagePath>(path: Path, query: QueryOf<Path>): Address => ({
  path,
  query: { ...query },
})

export const yuan = (amount: Amount) => `￥${groupDigits(amount)}`
export const wan = (amount: Amount) => `￥${groupDigits(toWan(amount))}`
