// What subcontractors and suppliers do without an account: they open a record by its link, and answer it.
import type { Area } from '../../call.ts'
import { seedOutsiders } from './seed.ts'
import { shipmentAnswers } from './shipments.ts'

export const outsiders = {
  world: () => ({ shipments: [] }),
  seed: seedOutsiders,
  answers: { api: shipmentAnswers },
} satisfies Area
