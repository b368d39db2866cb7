// The hired workers on the projects' sites: who they are, when they clock in, and what they ask for.
import type { Area } from '../../call.ts'
import { requestAnswers } from './requests.ts'
import { seedLabour } from './seed.ts'
import { siteAnswers } from './site.ts'
import { pickWorker, workerAnswers } from './workers.ts'

export const labour = {
  world: () => ({ workers: [], siteClocks: [], labourRequests: [], siteAttendance: new Map() }),
  seed(world) {
    world.bringbacks.set('labor_user', pickWorker)
    seedLabour(world)
  },
  answers: { api: { ...siteAnswers, ...workerAnswers, ...requestAnswers } },
} satisfies Area
