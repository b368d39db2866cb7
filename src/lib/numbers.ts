/** Groups the whole part in threes and leaves the fraction as written. Nothing stays empty. */
export function groupDigits(value: number | string | null | undefined): string {
  return String(value ?? '').replace(/\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','))
}

/** The same, but nothing gives the number 0. */
export const addComma = (value: number | string | false | null | undefined) =>
  value ? groupDigits(value) : 0

/** The round value above `value` at which a chart's axis ends: 1234 gives 2000, or 1300 with one more digit kept. */
export function intCeil(value: number, digitsKept: 0 | 1 = 0): number {
  const length = String(Math.trunc(value)).length
  if (length <= 1) return value
  const step = 10 ** (length - 1 - digitsKept)
  return (Math.floor(value / step) + 1) * step
}

const DIGITS = '零一二三四五六七八九'
const PLACES = ['千', '百', '十', '']
const GROUP_UNITS = ['', '万', '亿', '万亿', '亿亿']

function groupToChinese(group: number): string {
  const digits = String(group).padStart(4, '0')
  return PLACES.map((place, at) => (digits[at] === '0' ? '零' : DIGITS.charAt(Number(digits[at])) + place))
    .join('')
    .replace(/^零+|零+$/g, '')
    .replace(/零+/, '零')
}

/** The Chinese numeral of a whole number, 0 or more. Ten keeps its digit: 一十. */
export function numberToChinese(value: number): string {
  let text = ''
  let rest = value
  for (const unit of GROUP_UNITS) {
    const group = rest % 10000
    rest = Math.floor(rest / 10000)
    if (group > 0) text = (rest > 0 && group < 1000 ? '零' : '') + groupToChinese(group) + unit + text
  }
  return text || '零'
}
