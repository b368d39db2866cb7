import { isObject } from '@/lib'
import { askMapService } from './askMapService'
import type { Position } from './types'

/** In metres. */
const RADIUS = 100

/** The map service's address for a position, or nothing when the service does not answer. */
export async function findAddress({ longitude, latitude }: Position): Promise<string | undefined> {
  const location = `${longitude},${latitude}`
  const answer = await askMapService('geocode/regeo', { location, radius: RADIUS, extensions: 'all' })
  const found = isObject(answer?.regeocode) ? answer.regeocode.formatted_address : undefined
  // For the open sea, the service gives an empty list.
  return typeof found === 'string' ? found : undefined
}
