import Big from 'big.js'
import numerals from 'nzh/cn'
import { moneyFormat, regexRuleFn, toDecimal, toFixedCopy } from '@/lib'
import { textOf } from './values'

/** The number that a text starts with, however the keyboard wrote it: "￥1,200。5元" gives "1200.5". */
function leadingNumber(value: unknown): string | undefined {
  const plain = textOf(value)
    .normalize('NFKC')
    .replaceAll('。', '.')
    .replace(/[\s,¥]/g, '')
  return /^[-+]?(\d+(\.\d*)?|\.\d+)/.exec(plain)?.[0]
}

/** The exact amount of a cell. What is no number counts as 0. */
export function amountOf(value: unknown): Big {
  return toDecimal(typeof value === 'number' ? value : leadingNumber(value)) ?? new Big(0)
}

export const twoDecimals = (amount: Big) => toFixedCopy(amount.toFixed())

export function moneyText(value: unknown, isGrouped = true): string {
  const amount = twoDecimals(amountOf(value))
  return isGrouped ? moneyFormat(amount) : amount
}

/** "壹仟贰佰元整" */
export function inCapitals(value: unknown): string {
  return numerals.toMoney(amountOf(value).round(2, Big.roundHalfUp).toFixed(), { outSymbol: false })
}

/** What a typed amount becomes when its input is left. */
export function finishedAmount(value: unknown): string {
  return textOf(value) === '' ? '0' : twoDecimals(amountOf(value))
}

/** What stays of a text that is being typed under a `numBaseRule`. */
export function underNumberRule(text: string, kind = ''): string {
  const rule = regexRuleFn(kind)
  if (!rule || text === '' || rule.regex.test(text)) return text
  if (leadingNumber(text) === undefined) return ''
  return rule.inputRule ? text.replace(rule.inputRule, '') : text
}
