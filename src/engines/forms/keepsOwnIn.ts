import { popup } from '@/store'
import type { Clash } from './model/mergeFields'

const lineOfClash = ({ title, present, own }: Clash) =>
  `【${title}】\n新内容：${present || '空'}\n您的内容：${own || '空'}`

/** Shows the clashes, and asks whether the user's own values stand. Gives nothing if the question closes unanswered. */
export async function keepsOwnIn(clashes: readonly Clash[]): Promise<boolean | undefined> {
  const button = await popup.ask({
    title: '内容已被他人修改',
    content: clashes.map(lineOfClash).join('\n\n'),
    cancelText: '保留我的',
    confirmText: '采用新内容',
  })
  return button && button === 'cancel'
}
