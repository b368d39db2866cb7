// What the history of a work tells of the user's own reports.
import { progressStoreApi, reportUnhandled, type ProgressLogItem, type ProgressLogKey } from '@/server'
import { useMineStore } from '@/store'

export async function fetchOwnReports(detail_id: string) {
  const { username } = useMineStore().user_info.user
  const { list = [] } = (await progressStoreApi.getStoreLog({ detail_id, page: 1, page_size: 15 })).data
  return list
    .filter(({ user_name }) => user_name === username)
    .map(({ record_id }) => ({ id: record_id, detail_id, record_id }))
}

/** Says in the history what a report has changed. */
export function explainReport(report: ProgressLogKey, data: ProgressLogItem[]): void {
  progressStoreApi.postProjectStoreLog({ ...report, data }).catch(reportUnhandled)
}
