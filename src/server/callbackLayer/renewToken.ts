import { appEnv, sendHttp } from '@/shell'
import { readEnvelope, SUCCESS } from '../outcome'
import type { TokenRecord } from '../types'

/**
 * Gives a new token for the present one, or nothing if the server has given none. This request bypasses both request layers, since
 * their requests wait for the renewal.
 */
export async function renewToken(token: string): Promise<TokenRecord | undefined> {
  const url = `${appEnv().APP_OTHER}/api/token/update`
  const answer = await sendHttp({ url, method: 'POST', header: { token }, data: { token } })
  // The new token comes like that of a sign-in.
  const envelope = readEnvelope(answer, '/api/auth/login')
  return envelope?.code === SUCCESS ? (envelope.data as TokenRecord) : undefined
}
