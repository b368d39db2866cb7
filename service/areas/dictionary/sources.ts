// What the fields of forms ask the system for. The areas that know it add it to the world.
import type { AddressEntry, BringbackResult, CodeDict, DictItem } from '@/server/types'
import { caller, Refusal, text, texts, type Answers, type Call } from '../../call.ts'

declare module '../../world.ts' {
  interface World {
    /** By code. */
    codes: Map<string, DictItem[]>
    /** The first value of a field, by its `fromId`. */
    systemSources: Map<string, (call: Call, companyId: string) => string | undefined>
    /** What a Bringback field picks from, by its `target`. */
    bringbacks: Map<string, (call: Call, companyId: string) => BringbackResult | AddressEntry[]>
  }
}

export const sourceAnswers: Answers = {
  'POST /api/code/dict'(call) {
    caller(call)
    const codes = texts(call, 'code').map((code) => [code, call.world.codes.get(code) ?? []])
    return { data: Object.fromEntries(codes) as CodeDict }
  },

  'POST /api/systemSource/source'(call) {
    const { companyId } = caller(call)
    const find = call.world.systemSources.get(text(call, 'formId'))
    return { data: { source: find?.(call, companyId) ?? '' } }
  },

  'POST /api/systemBack/back'(call) {
    const { companyId } = caller(call)
    const find = call.world.bringbacks.get(text(call, 'back_sign'))
    if (!find) throw new Refusal('带回来源不存在')
    if (call.fields.page !== undefined) return { data: find(call, companyId) }
    // Without a page, the rows come bare and all together.
    const whole = { ...call.fields, page: 1, page_size: Number.MAX_SAFE_INTEGER, keyword: '' }
    const data = find({ ...call, fields: whole }, companyId)
    return { data: Array.isArray(data) ? data : { content: data.content.list } }
  },
}
