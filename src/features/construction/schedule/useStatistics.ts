import { ref } from 'vue'
import { projectApi, type PartProgressNode, type ProgressTrend } from '@/server'
import { useLoad } from '@/widgets'
import type { ScheduleQuery } from '../pageTypes'

interface Statistics {
  trend?: ProgressTrend
  /** The buildings, or the parts of a "custom" project. */
  entries: PartProgressNode[]
  /** What the figures mean. */
  describe?: string
}

const isEntry = (entry?: PartProgressNode | string | null): entry is PartProgressNode =>
  typeof entry === 'object' && entry !== null

/** How far a project has come: in one month, or in all. It is first asked for after `before`. */
export function useStatistics({ project_sn, type }: ScheduleQuery, before: Promise<unknown>) {
  const now = new Date()
  const month = ref(`${now.getFullYear()}-${now.getMonth() + 1}`)
  let held: PartProgressNode[] = []
  let areEntriesStale = true

  async function fetchMonth(): Promise<Statistics> {
    const view_progress = areEntriesStale ? 1 : 0
    const { data } = await projectApi.api_progress_statistics(
      { project_sn, month: month.value, view_progress },
      // The user waits for another month, and for nothing else.
      { loading: !areEntriesStale },
    )
    const entries = data.view_progress?.filter(isEntry) ?? held
    return { trend: data.progress_trend, entries }
  }

  async function fetchTotal(): Promise<Statistics> {
    const { progress_trend: trend, view_progress } = (await projectApi.api_progress_total({ project_sn }))
      .data
    const { describe, ...entries } = view_progress ?? {}
    return { trend, entries: Object.values(entries).filter(isEntry), describe }
  }

  const load = useLoad(async () => {
    await before
    const statistics = await (type === 1 ? fetchMonth() : fetchTotal())
    held = statistics.entries
    areEntriesStale = false
    return statistics
  })

  return {
    load,
    month,
    /** Changes the trend only. */
    chooseMonth: (chosen: string) => {
      month.value = chosen
      return load.refresh()
    },
    refresh: () => {
      areEntriesStale = true
      return load.refresh()
    },
  }
}

export type ProjectStatistics = ReturnType<typeof useStatistics>
