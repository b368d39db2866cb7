import type { Position } from '@/device'
import type { CheckInPlace } from '@/server'

const METRES_PER_DEGREE = 100_000

/** A degree of longitude counts as much as one of latitude, as on the server. A place without a radius contains nothing. */
export function pointInsideCircle(
  position: Position,
  { latitude, longitude, offset }: Omit<CheckInPlace, 'title' | 'address'>,
): boolean {
  const distance = Math.hypot(position.latitude - latitude, position.longitude - longitude)
  return offset > 0 && distance <= offset / METRES_PER_DEGREE
}
