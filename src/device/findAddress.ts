import { isObject, parseJson } from '@/lib'
import { sendHttp, settings } from '@/shell'
import type { Position } from './types'

/** In metres. */
const RADIUS = 100

/** What the map service calls a place; nothing where it does not answer. It is no server of ours, and gets no token. */
export async function findAddress({ longitude, latitude }: Position): Promise<string | undefined> {
  const { url = '', key } = settings().mapService ?? {}
  const location = `${longitude},${latitude}`
  const data = { output: 'JSON', location, key, radius: RADIUS, extensions: 'all' }
  const { text = '' } = await sendHttp({ url: `${url}/v3/geocode/regeo`, method: 'GET', data })
  const answer = parseJson(text)
  const found =
    isObject(answer) && isObject(answer.regeocode) ? answer.regeocode.formatted_address : undefined
  // For the open sea, the service gives an empty list.
  return typeof found === 'string' ? found : undefined
}
