// The scale of the two-value bars.
import { decimalMath, intCeil } from '@/lib'
import type { BarPair } from '@/server'

/** A round step, so that about `count` of them reach from `min` to `max`. */
function stepOf(min: number, max: number, count: number): number {
  const raw = (max - min) / (count - 1)
  const power = 10 ** Math.floor(Math.log10(raw))
  return power * ([1, 2, 5].find((round) => raw / power <= round) ?? 10)
}

/** About how much of the track a letter takes, from 0 to 1. */
const LETTER = 0.025
const widthOf = (tick: number) => String(tick).length * LETTER

interface Tick {
  value: number
  /** Where it stands on the track, from 0 to 1. */
  place: number
}

/** Each tick stands where a bar of its value ends; the last one at the end of the track. */
export function scaleOf(rows: readonly BarPair[], count = 0): { end: number; ticks: Tick[] } {
  const values = rows.flatMap(({ value1, value2 }) => {
    const both = [value1, value2].filter((value) => value != null).map(Number)
    return both.length > 1 ? [...both, decimalMath.sum(both)] : both
  })
  const known = values.filter((value) => !Number.isNaN(value))
  if (known.length === 0) return { end: 0, ticks: [] }

  const [min, max] = [Math.min(...known), Math.max(...known)]
  const end = intCeil(max, 1)
  const ticks: Tick[] = [{ value: end, place: 1 }]
  if (count < 2 || max === min || max <= 0) return { end, ticks }

  const step = stepOf(min, max, count)
  let free = 1 - widthOf(end)
  for (let at = Math.ceil(max / step) - 1; at >= Math.max(Math.floor(min / step), 0); at--) {
    const value = decimalMath.mul(at, step, 2)
    const place = value / end
    // A tick whose number would touch the next one is left out.
    if (place + widthOf(value) / 2 > free) continue
    ticks.unshift({ value, place })
    free = place - widthOf(value) / 2 - LETTER
  }
  return { end, ticks }
}
