// Amounts as people type them, and as they are shown.
import Big from 'big.js'
import numerals from 'nzh/cn'
import { moneyFormat, toDecimal, toFixedCopy } from './decimal'
import { regexRuleFn } from './rules'
import { textOf } from './texts'

/** However the keyboard wrote it: "￥1,200。5元" gives "1,200.5". */
function plainText(value: unknown): string {
  return textOf(value)
    .normalize('NFKC')
    .replaceAll('。', '.')
    .replace(/[\s¥元]/g, '')
}

const AMOUNT = /^[-+]?(?=\.?\d)(\d{1,3}(,\d{3})+|\d*)(\.\d*)?$/

/** The exact amount that a value says, 0 for an empty one. None for what is no amount, such as "abc", "--5" or "1e5". */
export function readAmount(value: unknown): Big | undefined {
  if (typeof value === 'number' || textOf(value) === '') return toDecimal(textOf(value))
  const text = plainText(value)
  return AMOUNT.test(text) ? toDecimal(text.replaceAll(',', '')) : undefined
}

/** For whoever reads numbers only: `parseFloat` makes 1 of "1,200", and nothing of "￥12". */
export function plainAmount(text: string): string {
  return Number.isNaN(Number(text)) ? (readAmount(text)?.toFixed() ?? text) : text
}

/** The same for "5" and "5.00", which an input writes when it is only entered and left. */
export const amountKey = (value: unknown) => readAmount(value)?.toFixed() ?? textOf(value)

/** For sums and displays, where what is no amount counts as 0. */
export const amountOf = (value: unknown) => readAmount(value) ?? new Big(0)

/** The server expects numbers. One with more digits than a number holds stays a text. */
export function exactNumber(amount: Big): number | string {
  return String(amount.toNumber()) === amount.toFixed() ? amount.toNumber() : amount.toFixed()
}

export const sumOfAmounts = (values: readonly unknown[]) =>
  exactNumber(values.reduce<Big>((total, value) => total.plus(amountOf(value)), new Big(0)))

/** "￥1,234.50". What is no amount stays as it is. */
export function yuanText(value: unknown): string {
  const [text, amount] = [textOf(value), readAmount(value)]
  return text && amount ? `￥${moneyFormat(amount)}` : text
}

/** The Chinese numeral of a whole number, 0 or more. Ten keeps its digit: 一十. */
export const numberToChinese = (value: number) => numerals.encodeS(value, { tenMin: false })

/** "壹仟贰佰元整" */
export function inCapitals(value: unknown): string {
  return numerals.toMoney(amountOf(value).round(2, Big.roundHalfUp).toFixed(), { outSymbol: false })
}

/** What stands in an amount's input as it is entered. Behind "3.00", the next digit would be a thousandth. */
export function amountToEdit(value: unknown): string {
  const text = textOf(value)
    .replace(/(\.\d*?)0+$/, '$1')
    .replace(/\.$/, '')
  return text === '0' ? '' : text
}

/** What a typed amount becomes when its input is left. What is no amount stays, for the user to mend. */
export function finishedAmount(value: unknown): string {
  const [text, amount] = [textOf(value), readAmount(value)]
  if (text === '') return '0'
  return amount ? toFixedCopy(amount) : text
}

/** What stays of a text that is being typed under a `numBaseRule`. */
export function underNumberRule(text: string, kind = ''): string {
  const rule = regexRuleFn(kind)
  if (!rule || text === '' || rule.regex.test(text)) return text
  if (Number.isNaN(parseFloat(plainText(text)))) return ''
  return rule.inputRule ? text.replace(rule.inputRule, '') : text
}
