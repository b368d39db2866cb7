import { isObject } from '@/lib'
import { askMapService, locationOf } from './askMapService'
import type { Position } from './types'

/** In metres. */
const RADIUS = 100

/** The map service's address for a position, or nothing when the service does not answer. */
export async function findAddress(position: Position): Promise<string | undefined> {
  const question = { location: locationOf(position), radius: RADIUS, extensions: 'all' }
  const answer = await askMapService('geocode/regeo', question)
  const found = isObject(answer?.regeocode) ? answer.regeocode.formatted_address : undefined
  // For the open sea, the service gives an empty list.
  return typeof found === 'string' ? found : undefined
}
