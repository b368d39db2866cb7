import { showToast } from '@/shell'
import { isSure } from '@/store'
import type { Decision, RequestFamily } from './families'

/** Asks the user whether to decide so, then sends the decision. False if the user says no. */
export async function askAndDecide(
  family: RequestFamily,
  ids: string[],
  decision: Decision,
  { question = `确定要【${decision === 'agreed' ? '通过' : '拒绝'}】吗？`, mask = true } = {},
): Promise<boolean> {
  if (!(await isSure(question))) return false
  // Every request is checked, since another administrator may have decided some of them meanwhile.
  const hasArrived = async () =>
    (await Promise.all(ids.map((id) => family.fetchDetail(id)))).every(({ state }) => state === decision)
  await family.decide(ids, decision, { hasArrived })
  showToast('审批成功', { icon: 'success', mask })
  return true
}
