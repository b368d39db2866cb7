import { isObject, textOf } from '@/lib'
import { askMapService, locationOf } from './askMapService'
import type { Position } from './types'

export interface FoundPlace extends Position {
  name: string
  address: string
  /** Province, city and district. */
  area: string
}

const COUNT = 15
/** Finds places of every kind, since nearly every address contains this letter. */
const ANYTHING = '区'

/** The map service sends an empty list for a field that it does not know. */
function placeOf(poi: Record<string, unknown>): FoundPlace {
  const [longitude = NaN, latitude = NaN] = textOf(poi.location).split(',').map(Number)
  const area = [poi.pname, poi.cityname, poi.adname].map(textOf).join('')
  return { name: textOf(poi.name), address: textOf(poi.address), area, longitude, latitude }
}

async function search(kind: 'around' | 'text', data: object): Promise<FoundPlace[] | undefined> {
  const answer = await askMapService(`place/${kind}`, { offset: COUNT, page: 1, ...data })
  if (!Array.isArray(answer?.pois)) return undefined
  return answer.pois.filter(isObject).map(placeOf)
}

/** The nearest places within `radius` metres, or nothing when the map service does not answer. */
export const findPlacesNear = (position: Position, radius: number) =>
  search('around', { location: locationOf(position), keywords: ANYTHING, radius })

export const findPlacesNamed = (keywords: string) => search('text', { keywords })
