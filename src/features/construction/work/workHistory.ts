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
  /** The entries that the history had before. */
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
 * Those of the reports, the newest first, that stand in the history: as an entry of the user's own since then, after which
 * the work said what was sent.
 */
export function findArrived(
  reports: readonly SentReport[],
  work: SubItem,
  history: readonly ProgressLog[],
): ArrivedReport[] {
  // Then nothing depends on what others have left in the history.
  if (reports.length === 0) return []
  const { username } = useMineStore().user_info.user
  let then = work
  return history.flatMap((entry) => {
    const { record_id, user_name, describe } = entry
    const report = reports.find(
      ({ fields, images, before }) =>
        user_name === username &&
        !before.includes(record_id) &&
        saysNothing(reportChanges(then, fields, images)),
    )
    // The history does not say yet what an unnoticed one has changed.
    then = takeBack(then, report?.changes ?? describe)
    return report ? { entry, report } : []
  })
}

/** Says in the history what they have changed. */
export function explainReports(arrived: readonly ArrivedReport[]): void {
  for (const { report, entry } of arrived) {
    const { detail_id, record_id } = entry
    progressStoreApi
      .postProjectStoreLog({ detail_id, record_id, data: report.changes })
      .catch(reportUnhandled)
  }
}
