import { isObject, parseJson } from '@/lib'
import { appEnv, sendHttp } from '@/shell'
import { RequestFailure } from '../failure'
import type { StsCredentials } from '../types'

/**
 * Gives a temporary key to the bucket. The caller has to show a failure. This request bypasses both request layers: it
 * needs no token, works signed out, and must not end the mask of the upload that it belongs to.
 */
export async function fetchStsCredentials(): Promise<StsCredentials> {
  const { text = '', errMsg } = await sendHttp({ url: `${appEnv().APP_API}/oss/upload/index`, method: 'GET' })
  const answer = parseJson(text)
  const data = isObject(answer) ? answer.data : undefined
  if (!isObject(data) || !data.accessKeySecret) throw new RequestFailure({ errMsg }, false)
  return data as unknown as StsCredentials
}
