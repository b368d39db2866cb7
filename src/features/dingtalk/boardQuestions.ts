import type { MessageQuestion } from '@/engines/messages'
import type { MessageListForm } from '@/server'

/** Where the server names no tabs: the field that tells open from done, and its two values. */
const OWN_TABS = {
  backlog: { tab_type: 'status', values: [1, 2] },
  project: { tab_type: 'is_read', values: [0, 1] },
}

export type BoardMethod = keyof typeof OWN_TABS

/** Two questions: for open and for handled messages. The server's first two tabs stand for these. */
export function questionsOf(method: BoardMethod, form: MessageListForm | null): MessageQuestion[] {
  const [open, done] = form?.tab ?? []
  const { tab_type, values } =
    form?.tab_type && open && done
      ? { tab_type: form.tab_type, values: [open.value, done.value] }
      : OWN_TABS[method]
  return values.map((tab_value) => ({ method, tab_type, tab_value }))
}
