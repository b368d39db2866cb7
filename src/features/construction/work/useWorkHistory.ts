// The history of a work, which alone tells whether a report without an answer has arrived.
import { progressStoreApi, reportUnhandled } from '@/server'
import type { ProgressLog, ProgressLogItem, ProgressLogKey } from '@/server'
import { useMineStore } from '@/store'

export function useWorkHistory(detail_id: string) {
  const { username } = useMineStore().user_info.user
  let entries: ProgressLog[] = []

  const fetchEntries = async () =>
    (await progressStoreApi.getStoreLog({ detail_id, page: 1, page_size: 15 })).data.list ?? []

  return {
    read: async () => void (entries = await fetchEntries()),
    /** The user's own entry that has come since the history was read. */
    async findNewOwn(): Promise<ProgressLogKey | undefined> {
      const known = entries.map(({ record_id }) => record_id)
      const found = (await fetchEntries()).find(
        ({ user_name, record_id }) => user_name === username && !known.includes(record_id),
      )
      return found && { detail_id, record_id: found.record_id }
    },
    /** Says in an entry what the report has changed. */
    explain(entry: ProgressLogKey, data: ProgressLogItem[]): void {
      progressStoreApi.postProjectStoreLog({ ...entry, data }).catch(reportUnhandled)
    },
  }
}
