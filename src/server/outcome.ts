// What has become of a request, as its answer says.
import { isObject, parseJson } from '@/lib'
import type { HttpResult } from '@/shell'
import { fitAnswer } from './fitAnswer'
import type { ResponseEnvelope, UnboundAccount } from './types'

export const SUCCESS = 1
export const TOKEN_REFUSED = 2001
const ACCOUNT_UNBOUND = 2002

export type Outcome =
  | { kind: 'success'; envelope: ResponseEnvelope }
  | { kind: 'refused'; envelope: ResponseEnvelope }
  /** No answer came. An empty `errMsg` stands for an answer that cannot be read. */
  | { kind: 'lost'; errMsg: string }
  | { kind: 'unbound'; three: UnboundAccount }
  /** The session that asked has ended, or is about to. */
  | { kind: 'stale' }

/** Gives nothing when no answer came, or one that cannot be read. */
export function readEnvelope({ text = '' }: HttpResult, path: string): ResponseEnvelope | undefined {
  const body = parseJson(text)
  if (!isObject(body) || !('code' in body)) return undefined
  const msg = typeof body.msg === 'string' ? body.msg : ''
  return { ...body, msg, data: fitAnswer(path, body.data) } as ResponseEnvelope
}

/** Gives nothing if the answer is lost. */
export function outcomeOf(result: HttpResult, path: string): Outcome | undefined {
  const envelope = readEnvelope(result, path)
  if (!envelope) return undefined
  if (envelope.code === SUCCESS) return { kind: 'success', envelope }
  if (envelope.code === ACCOUNT_UNBOUND) return { kind: 'unbound', three: envelope.data as UnboundAccount }
  return { kind: 'refused', envelope }
}
