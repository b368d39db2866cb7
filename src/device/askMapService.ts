import { isObject, parseJson } from '@/lib'
import { sendHttp, settings } from '@/shell'
import type { Position } from './types'

/** The map service is not ours, so it gets no token. Gives nothing when the service does not answer. */
export async function askMapService(
  path: string,
  data: object,
): Promise<Record<string, unknown> | undefined> {
  const { url = '', key } = settings().mapService ?? {}
  const query = { output: 'JSON', key, ...data }
  const { text = '' } = await sendHttp({ url: `${url}/v3/${path}`, method: 'GET', data: query })
  const answer = parseJson(text)
  return isObject(answer) ? answer : undefined
}

/** The map service takes the longitude first, and no more than six decimals. */
export const locationOf = ({ longitude, latitude }: Position) =>
  [longitude, latitude].map((degrees) => Math.round(degrees * 1e6) / 1e6).join()
