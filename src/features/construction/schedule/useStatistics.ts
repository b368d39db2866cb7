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

/** A project's progress in one month, or over the whole time. */
export function useStatistics({ project_sn, type }: ScheduleQuery) {
  const now = new Date()
  const month = ref(`${now.getFullYear()}-${now.getMonth() + 1}`)

  async function fetchMonth(): Promise<Statistics> {
    // Without `view_progress`, the server would limit only the trend to the month, not the other figures.
    const question = { project_sn, month: month.value, view_progress: 1 } as const
    const { progress_trend: trend, view_progress } = (await projectApi.api_progress_statistics(question)).data
    return { trend, entries: view_progress?.filter(isEntry) ?? [] }
  }

  async function fetchTotal(): Promise<Statistics> {
    const { progress_trend: trend, view_progress } = (await projectApi.api_progress_total({ project_sn }))
      .data
    const { describe, ...entries } = view_progress ?? {}
    return { trend, entries: Object.values(entries).filter(isEntry), describe }
  }

  const load = useLoad(type === 1 ? fetchMonth : fetchTotal)

  return {
    load,
    month,
    chooseMonth: (chosen: string) => {
      month.value = chosen
      return load.startOver()
    },
  }
}
