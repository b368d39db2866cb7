// Amounts as people type them, and as they are shown.
import Big from 'big.js'
import numerals from 'nzh/cn'
import { moneyFormat, toDecimal, toFixedCopy } from './decimal'
import { regexRuleFn } from './rules'
import { textOf } from './texts'

/**
 * Without blanks, currency signs and what cannot be seen, and with a plain decimal point: "￥ 1,200。5 元" gives "1,200.5".
 * Between two digits a blank stays, since there may be two amounts: cells of a table, or lines of a message.
 */
function plainText(value: unknown): string {
  return textOf(value)
    .normalize('NFKC')
    .replaceAll('。', '.')
    .replace(/\p{Cf}/gu, '')
    .replace(/[\s¥元]+/g, ' ')
    .replace(/\B | \B/g, '')
}

/** An iPhone that is set to one of many countries has a comma in place of the point among its keys for numbers. */
const DECIMAL_COMMA = /^[-+]?(0,\d+|\d*,\d{1,2})$/
const AMOUNT = /^[-+]?(?=\.?\d)(\d{1,3}(,\d{3})+|\d*)(\.\d*)?$/

/** The exact amount in a value; an empty value is 0. A text such as "abc", "--5" or "1e5" is no amount and gives nothing. */
export function readAmount(value: unknown): Big | undefined {
  if (typeof value === 'number' || textOf(value) === '') return toDecimal(textOf(value))
  const typed = plainText(value)
  const text = DECIMAL_COMMA.test(typed) ? typed.replace(',', '.') : typed
  return AMOUNT.test(text) ? toDecimal(text.replaceAll(',', '')) : undefined
}

/** For code that reads plain numbers only: `parseFloat` would make 1 of "1,200", and nothing of "￥12". */
export function plainAmount(text: string): string {
  return Number.isNaN(Number(text)) ? (readAmount(text)?.toFixed() ?? text) : text
}

/** Equal for "5" and "5.00": an input turns "5" into "5.00" when the user only enters and leaves it. */
export const amountKey = (value: unknown) => readAmount(value)?.toFixed() ?? textOf(value)

/** For sums and displays, where a text that is no amount counts as 0. */
export const amountOf = (value: unknown) => readAmount(value) ?? new Big(0)

/** The server expects numbers. An amount with more digits than a number can hold stays a text. */
export function exactNumber(amount: Big): number | string {
  return String(amount.toNumber()) === amount.toFixed() ? amount.toNumber() : amount.toFixed()
}

export const sumOfAmounts = (values: readonly unknown[]) =>
  exactNumber(values.reduce<Big>((total, value) => total.plus(amountOf(value)), new Big(0)))

/** "￥1,234.50". A text that is no amount stays as it is. */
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

/** The text of an input when the user enters it: "3" for "3.00", where the next digit typed would be a thousandth. */
export function amountToEdit(value: unknown): string {
  const text = textOf(value)
    .replace(/(\.\d*?)0+$/, '$1')
    .replace(/\.$/, '')
  return text === '0' ? '' : text
}

/** The text of an input once the user leaves it. A text that is no amount stays, so that the user can correct it. */
export function finishedAmount(value: unknown): string {
  const [text, amount] = [textOf(value), readAmount(value)]
  if (text === '') return '0'
  return amount ? toFixedCopy(amount) : text
}

/** What an input keeps of the text that the user is typing. `kind` is the `numBaseRule` of its field. */
export function underNumberRule(text: string, kind = ''): string {
  const rule = regexRuleFn(kind)
  if (!rule || text === '' || rule.regex.test(text)) return text
  const plain = plainText(text)
  // A decimal point may come first: without it, ".5" would become 5.
  if (plain !== '.' && Number.isNaN(parseFloat(plain))) return ''
  return rule.inputRule ? text.replace(rule.inputRule, '') : text
}
