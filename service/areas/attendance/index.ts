// Clocking in, the statistics of it, and the cards that replace punches.
import type { Area } from '../../call.ts'
import { clockAnswers } from './clock.ts'
import { repairAnswers } from './repairAnswers.ts'
import { seedAttendance } from './seed.ts'
import { settingAnswers } from './settings.ts'
import { statisticsAnswers } from './statistics.ts'

export const attendance = {
  world: () => ({ attendPlans: [], punches: [] }),
  seed: seedAttendance,
  answers: { api: { ...clockAnswers, ...statisticsAnswers, ...repairAnswers, ...settingAnswers } },
} satisfies Area
