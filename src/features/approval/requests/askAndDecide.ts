import { showToast } from '@/shell'
import { isSure } from '@/store'
import type { Decision, RequestFamily } from './families'

/** Asks the user whether to decide so, then sends the decision. False if the user says no. */
export async function askAndDecide(
  family: RequestFamily,
  ids: string[],
  decision: Decision,
  question = `确定要【${decision === 'agreed' ? '通过' : '拒绝'}】吗？`,
): Promise<boolean> {
  if (!(await isSure(question))) return false
  await family.decide(ids, decision)
  showToast('审批成功', { icon: 'success' })
  return true
}
