import { STATUS } from '../records/runFlow.ts'
import type { SavedRecord } from '../records/world.ts'
import type { World } from '../../world.ts'
import { BUDGET_CHANGE } from './budgetChange.ts'

const approvedAt = ({ flow }: SavedRecord) =>
  Math.max(...flow.flatMap(({ steps }) => steps.map(({ time }) => time)))

/** The change that was approved last is the project's budget. */
export function approvedChange({ records, applications }: World, sn: string): SavedRecord | undefined {
  const caIds = applications.filter(({ app_name }) => app_name === BUDGET_CHANGE).map(({ ca_id }) => ca_id)
  return records
    .filter(
      ({ ca_id, status, main }) =>
        caIds.includes(ca_id) && status === STATUS.passed && main.project_sn === sn,
    )
    .sort((one, other) => approvedAt(other) - approvedAt(one))[0]
}
