// The records of every application, and the flows that they go through.
import type { Area } from '../../call.ts'
import { flowListAnswers } from './flowLists.ts'
import { flowAnswers, STATUS_CODES } from './flows.ts'
import { formAnswers } from './forms.ts'
import { linkAnswers } from './links.ts'
import { seedRecords } from './seed.ts'

export const records = {
  world: () => ({ records: [], recycled: [] }),

  seed(world) {
    world.codes.set('appr_state', STATUS_CODES)
    seedRecords(world)
  },

  answers: { api: { ...formAnswers, ...linkAnswers, ...flowAnswers, ...flowListAnswers } },
} satisfies Area
