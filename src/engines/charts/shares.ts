import { decimalMath, toFixedCopy } from '@/lib'

interface Slice {
  value?: unknown
}

const partOf = ({ value }: Slice) => Math.max(Number(value) || 0, 0)

/** Adds to each slice its share of the whole, in per cent. A negative value has no share, and does not reduce the whole. */
export function withShares<Given extends Slice>(slices: Given[]): (Given & { percentage?: string })[] {
  const whole = decimalMath.sum(slices.map(partOf))
  return slices.map((slice) =>
    partOf(slice) ? { ...slice, percentage: toFixedCopy((partOf(slice) / whole) * 100) } : slice,
  )
}
