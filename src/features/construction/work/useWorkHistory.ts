// The history of a work, which alone tells whether a report without an answer has arrived.
import { progressStoreApi, reportUnhandled } from '@/server'
import type { ProgressLog, ProgressLogItem, ProgressLogKey } from '@/server'
import { useMineStore } from '@/store'

export function useWorkHistory(detail_id: string) {
  const { username } = useMineStore().user_info.user
  let entries: ProgressLog[] = []

  return {
    async read(): Promise<void> {
      const { data } = await progressStoreApi.getStoreLog({ detail_id, page: 1, page_size: 15 })
      entries = data.list ?? []
    },
    getNewest: () => entries[0]?.record_id,
    /** The user's own entry that has come above the one that was the newest before. */
    findOwnSince(newest?: string): ProgressLogKey | undefined {
      const end = newest ? entries.findIndex(({ record_id }) => record_id === newest) : entries.length
      const found = entries.slice(0, Math.max(end, 0)).find(({ user_name }) => user_name === username)
      return found && { detail_id, record_id: found.record_id }
    },
    /** Says in an entry what the report has changed. */
    explain(entry: ProgressLogKey, data: ProgressLogItem[]): void {
      progressStoreApi.postProjectStoreLog({ ...entry, data }).catch(reportUnhandled)
    },
  }
}
