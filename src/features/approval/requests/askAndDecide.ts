import { showToast } from '@/shell'
import { popup } from '@/store'
import type { Decision, RequestFamily } from './families'

/** How long "审批成功" shows. */
export const TOAST_TIME = 1500

/** Asks, sends and says so. False when the user has thought better of it; a failure rejects. */
export async function askAndDecide(
  family: RequestFamily,
  ids: string[],
  decision: Decision,
  { question = `确定要【${decision === 'agreed' ? '通过' : '拒绝'}】吗？`, mask = true } = {},
): Promise<boolean> {
  if ((await popup.ask({ title: '提示', content: question })) !== 'confirm') return false
  await family.decide(ids, decision)
  showToast('审批成功', { icon: 'success', duration: TOAST_TIME, mask })
  return true
}
