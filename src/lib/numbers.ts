/** Groups the whole part in threes and leaves the fraction as written. An empty value gives an empty text. */
export function groupDigits(value: number | string | null | undefined): string {
  return String(value ?? '').replace(/\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','))
}

/** Like `groupDigits`, but an empty value gives the number 0. */
export const addComma = (value: number | string | false | null | undefined) =>
  value ? groupDigits(value) : 0

/** The round value above `value` at which a chart's axis ends: 1234 gives 2000, or 1300 with one more digit kept. */
export function intCeil(value: number, digitsKept: 0 | 1 = 0): number {
  const length = String(Math.trunc(value)).length
  if (length <= 1) return value
  const step = 10 ** (length - 1 - digitsKept)
  return (Math.floor(value / step) + 1) * step
}
