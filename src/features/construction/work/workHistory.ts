// The history of a work, which alone tells whether a report without an answer has arrived.
import { progressStoreApi, reportUnhandled } from '@/server'
import type { FormField, ProgressLog, ProgressLogItem, ProgressLogKey, ReportFile, SubItem } from '@/server'
import { useMineStore } from '@/store'
import { reportChanges, saysNothing } from './reportChanges'

export interface SentReport {
  fields: FormField[]
  images: ReportFile[]
  changes: ProgressLogItem[]
  /** The further parts that it went to. */
  use_other: string[]
  /** The ids of the entries that the history had before the report. */
  before: string[]
}

export async function fetchHistory(detail_id: string): Promise<ProgressLog[]> {
  return (await progressStoreApi.getStoreLog({ detail_id, page: 1, page_size: 15 })).data.list ?? []
}

/** What the work said before these changes. */
function takeBack(work: SubItem, changes: readonly ProgressLogItem[]): SubItem {
  const former = { ...work }
  for (const item of changes) {
    if (item.type === 'base') Object.assign(former, { [item.field_sign]: item.oldVal })
    else {
      const isAdded = ({ id }: ReportFile) => item.adds.some((added) => added.id === id)
      const kept = (former.images ?? []).filter((file) => !isAdded(file))
      former.images = [...kept, ...(item.dels as unknown as ReportFile[])]
    }
  }
  return former
}

/** A report that has arrived, with its place in the history. */
interface ArrivedReport {
  report: SentReport
  entry: ProgressLogKey
}

/**
 * Finds the reports that have arrived, the newest first. A report has arrived if the history has a new entry of the user's,
 * and if the work had the values of the report right after that entry.
 */
export function findArrived(
  reports: readonly SentReport[],
  work: SubItem,
  history: readonly ProgressLog[],
): ArrivedReport[] {
  if (reports.length === 0) return []
  const { username } = useMineStore().user_info.user
  let then = work
  return history.flatMap((entry) => {
    const { record_id, user_name, describe = [] } = entry
    const report = reports.find(
      ({ fields, images, before }) =>
        user_name === username &&
        !before.includes(record_id) &&
        saysNothing(reportChanges(then, fields, images)),
    )
    // The entry of a report without an answer lacks its changes, so they come from the report.
    then = takeBack(then, report?.changes ?? describe)
    return report ? { entry: { detail_id: entry.detail_id, record_id }, report } : []
  })
}

/** Adds to the entries in the history what the reports have changed. */
export function explainReports(arrived: readonly ArrivedReport[]): void {
  for (const { report, entry } of arrived)
    progressStoreApi.postProjectStoreLog({ ...entry, data: report.changes }).catch(reportUnhandled)
}
