import { oneOf, text, type Area } from '../../call.ts'
import { inAll, monthTrend, progressTree, totalTrend, within } from './figures.ts'
import { importAnswers } from './imports.ts'
import { ownConstruction, partAnswers } from './parts.ts'
import { seedConstructions } from './seed.ts'
import { workAnswers } from './works.ts'

const EXPLANATION =
  '权重为该部位计划用工占项目计划总用工的比例；完成比例为已上报用工除以计划用工，由各分项的完成进度汇总而来。'

export const construction = {
  world: () => ({ constructions: [] }),
  seed: seedConstructions,
  answers: {
    api: {
      ...partAnswers,
      ...workAnswers,
      ...importAnswers,

      'GET /api/project_progress/statistics'(call) {
        const own = ownConstruction(call)
        const month = text(call, 'month')
        const view = oneOf(call, 'view_progress', [0, 1])
        return {
          data: {
            progress_trend: monthTrend(own, month),
            ...(view && { view_progress: progressTree(own, within(month)) }),
          },
        }
      },

      'GET /api/project_progress/total'(call) {
        const own = ownConstruction(call)
        const entries = progressTree(own, inAll).map((entry, index) => [String(index), entry] as const)
        const view_progress = { describe: EXPLANATION, ...Object.fromEntries(entries) }
        return { data: { progress_trend: totalTrend(own), view_progress } }
      },
    },
  },
} satisfies Area
