import type { ProjectTabKey } from '@/server/types'

/** The names of the overview's tabs, for the message that the user may not see a tab. */
export const tabDataMapping: Record<ProjectTabKey, string> = {
  survey: '概况',
  cost: '成本',
  fund: '资金',
  contract: '合同经营',
  material: '材料',
  labor: '劳务',
  sub: '分包',
  invoice: '发票',
}
