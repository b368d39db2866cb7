// The hired workers on the projects' sites: who they are, when they clock in, and what they ask for.
import type { Area } from '../../call.ts'
import { attendanceAnswers } from './attendance.ts'
import { requestAnswers } from './requests.ts'
import { seedWorkers } from './seed.ts'
import { pickWorker, workerAnswers } from './workers.ts'

export const workers = {
  world: () => ({
    workers: [],
    deletedWorkers: [],
    workerClocks: [],
    workerRequests: [],
    workerAttendance: new Map(),
  }),
  seed(world) {
    world.bringbacks.set('labor_user', pickWorker)
    seedWorkers(world)
  },
  answers: { api: { ...attendanceAnswers, ...workerAnswers, ...requestAnswers } },
} satisfies Area
