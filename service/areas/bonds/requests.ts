// What a project has asked the company's finance for: guarantees that somebody still has to get from a bank.
import type { BringbackResult } from '@/server/types'
import { paged, text, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { STATUS } from '../records/runFlow.ts'
import type { requestOf } from './seed.ts'

type GuaranteeRequest = ReturnType<typeof requestOf>

declare module '../../world.ts' {
  interface World {
    guaranteeRequests: GuaranteeRequest[]
  }
}

const hasGuarantee = ({ records }: World, { bhsq_id }: GuaranteeRequest) =>
  records.some(({ main, status }) => main.bhsq_id === bhsq_id && status !== STATUS.voided)

export function pickGuaranteeRequest(call: Call, companyId: string): BringbackResult {
  const keyword = text(call, 'keyword')
  const sn = call.fields.project_sn
  const found = call.world.guaranteeRequests
    .filter((request) => request.companyId === companyId && (!sn || request.project_sn === sn))
    .filter(({ bhsq_sn, xiangmumingcheng }) => `${bhsq_sn} ${xiangmumingcheng}`.includes(keyword))
    .filter((request) => !hasGuarantee(call.world, request))
    .map(({ companyId: _, ...request }) => request)
  const head = [
    { back_value: 'bhsq_sn', back_label: '申请单号', line: 1 },
    { back_value: 'xiangmumingcheng', back_label: '项目名称', line: 1 },
    { back_value: 'baohanleixing', back_label: '保函类型', line: 1 },
    { back_value: 'baohanjine', back_label: '保函金额', line: 1 },
  ]
  return { head, content: { list: paged(call, found).list, total: found.length } }
}
