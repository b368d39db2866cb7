import { decimalMath, toFixedCopy } from '@/lib'

interface Slice {
  value?: unknown
}

const partOf = ({ value }: Slice) => Math.max(Number(value) || 0, 0)

/** Tells each slice its share of the whole, in per cent. A loss is no part of that, and has its value only. */
export function withShares<Given extends Slice>(slices: Given[]): (Given & { percentage?: string })[] {
  const whole = decimalMath.sum(slices.map(partOf))
  return slices.map((slice) =>
    partOf(slice) ? { ...slice, percentage: toFixedCopy((partOf(slice) / whole) * 100) } : slice,
  )
}
