import { countPerhapsDone } from '@/server'
import { onShow } from '@/shell'

/**
 * After a save whose answer was lost, the user is told to look whether it has arrived. What they then look at asks
 * the server again. Every `ListView` does so by itself.
 */
export function refreshAfterLoss(refresh: () => unknown): void {
  let seen = countPerhapsDone()

  onShow(() => {
    if (seen === countPerhapsDone()) return
    seen = countPerhapsDone()
    refresh()
  })
}
