import { onActivated } from 'vue'
import { reportUnhandled } from '@/server'
import { onOutdated, onShow } from '@/shell'
import { useMessageStore, waitingTabAt } from '@/store'
import type { MessageQuestion } from './messageFilter'

/** Whenever a tab of open or unread messages is shown, asks the server what was handled or read elsewhere, as at a PC. */
export function useTabCheck({ method, tab_type, tab_value }: MessageQuestion): void {
  const messages = useMessageStore()
  const tab = waitingTabAt(tab_type, tab_value)
  let isAsking = false

  async function check() {
    if (!tab || isAsking) return
    isAsking = true
    await messages.checkTab(method, tab).catch(reportUnhandled)
    isAsking = false
  }

  void check()
  onShow((reason) => reason !== 'dialog' && check())
  onOutdated(check)
  onActivated(check)
}
