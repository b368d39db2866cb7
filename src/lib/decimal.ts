// Amounts are computed and rounded in decimal digits. A binary number would hold 1.005 as slightly less.
import Big from 'big.js'
// With its extension, since the local service reads this file too.
import { addComma } from './numbers.ts'

export type Amount = number | string | null | undefined

/** The exact value of an amount. An empty amount counts as 0; a text that is no number gives nothing. */
export function toDecimal(value: Amount | Big): Big | undefined {
  try {
    return new Big(
      String(value ?? '')
        .trim()
        .replace(/^\+/, '') || 0,
    )
  } catch {
    return undefined
  }
}

function operation(compute: (a: Big, b: Big) => Big | undefined) {
  return (a: Amount, b: Amount, digits?: number): number => {
    const [left, right] = [toDecimal(a), toDecimal(b)]
    const result = left && right && compute(left, right)
    if (!result) return NaN
    const rounded = digits === undefined ? result : result.round(digits, Big.roundHalfUp)
    return rounded.eq(0) ? 0 : rounded.toNumber()
  }
}

const add = operation((a, b) => a.plus(b))

/** Exact arithmetic, rounded half up to `digits` when given. A text that is no number, or a division by 0, gives NaN. */
export const decimalMath = {
  add,
  sum: (amounts: readonly Amount[]) => amounts.reduce<number>((total, amount) => add(total, amount), 0),
  sub: operation((a, b) => a.minus(b)),
  mul: operation((a, b) => a.times(b)),
  div: operation((a, b) => (b.eq(0) ? undefined : a.div(b))),
}

/** Rounded half up and written with exactly `digits` decimals. A text that is no number counts as 0. */
export function toFixedCopy(value: Amount | Big, digits = 2): string {
  // Rounding first keeps the sign off a result of zero.
  return (toDecimal(value) ?? new Big(0)).round(digits, Big.roundHalfUp).toFixed(digits)
}

/** "1,234.50": grouped, with two decimals. `digits` 3 adds a third one unless it is 0; `digits` 0 leaves out all. */
export function moneyFormat(value: Amount | Big, digits = 2): string {
  const [whole = '0', fraction = ''] = toFixedCopy(value, Math.min(digits, 3)).split('.')
  const decimals = digits === 0 ? '' : `.${fraction.replace(/0+$/, '').padEnd(2, '0')}`
  return `${addComma(whole)}${decimals}`
}

/** In units of ten thousand, with two decimals: 456 gives "0.05". */
export const toWan = (value: Amount) => toFixedCopy(decimalMath.div(value, 10_000))
