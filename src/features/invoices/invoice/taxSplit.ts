// An amount consists of a part without tax, and its tax at a rate in percent.
// Imported with its extension, since the local service reads this file too.
import { decimalMath, toDecimal, toFixedCopy } from '../../../lib/decimal.ts'

const { add, sub, mul, div } = decimalMath

/** Nothing while there is no amount to be split. */
export function taxSplit(amount: string, rate: string): { net: string; tax: string } | undefined {
  if (!Number(amount)) return undefined
  if (!Number(rate)) return { net: amount, tax: '0.00' }
  const tax = toFixedCopy(div(mul(amount, rate), add(100, rate)))
  return { net: toFixedCopy(sub(amount, tax)), tax }
}

/** False if one of the texts is empty or no number. */
export function addsUp(amount: string, net: string, tax: string): boolean {
  const [whole, ...parts] = [amount, net, tax].map((text) => (text === '' ? undefined : toDecimal(text)))
  return whole !== undefined && parts.every(Boolean) && whole.eq(add(net, tax))
}
