import { isRefusal } from '@/server'
import { showToast } from '@/shell'
import { isSure } from '@/store'
import type { Decision, RequestFamily } from './families'

/**
 * Asks, sends and says so. False when the user has thought better of it; a failure rejects. After a refusal `refetch` runs,
 * since somebody else may have decided.
 */
export async function askAndDecide(
  family: RequestFamily,
  ids: string[],
  decision: Decision,
  refetch: () => unknown,
  { question = `确定要【${decision === 'agreed' ? '通过' : '拒绝'}】吗？`, mask = true } = {},
): Promise<boolean> {
  if (!(await isSure(question))) return false
  try {
    await family.decide(ids, decision)
  } catch (failure) {
    if (isRefusal(failure)) void refetch()
    throw failure
  }
  showToast('审批成功', { icon: 'success', mask })
  return true
}
