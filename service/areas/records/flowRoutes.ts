// Which nodes a record has to pass, and who stands at them.
import { objects, Refusal, signedInUser, text, type Call } from '../../call.ts'
import { JOBS } from '../../people.ts'
import type { World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import type { NodeDefinition, ServedForm } from '../applications/forms/fields.ts'
import { findMembership, membersOf } from '../companies/world.ts'

export const START = { node_id: 'start', step_name: '发起人', step_type: 'start' } as const

/** The people whom the submitter has picked, by `node_id`. */
export type Picks = Partial<Record<string, string[]>>

/** The nodes after the start, for these values. */
export function routeOf({ flow }: ServedForm, values: Record<string, unknown>): NodeDefinition[] {
  return flow.filter(({ from }) => !from || Number(values[from[0]]) >= from[1])
}

/** Refuses a flow that was computed for other values than these. */
export function expectRoute(
  form: ServedForm,
  values: Record<string, unknown>,
  sent: { node_id?: unknown }[],
): void {
  const idsOf = (nodes: typeof sent) =>
    nodes.map(({ node_id }) => node_id).filter((id) => id !== START.node_id)
  if (idsOf(sent).join() !== idsOf(routeOf(form, values)).join()) throw new Refusal('审批流程与表单内容不符')
}

/** Whoever has one of the node's jobs. What nobody could approve falls to the main administrator, as in a new company. */
export function holdersOf(world: World, companyId: string, node: NodeDefinition): string[] {
  const { jobs = [], isChosen, step_type } = node
  const members = membersOf(world, companyId)
  const holders = members.filter(({ jobIds }) => jobs.some((name) => jobIds.includes(JOBS[name])))
  const isVacant = holders.length === 0 && step_type === 'approver' && !isChosen
  return (isVacant ? members.filter(({ isMaster }) => isMaster) : holders).map(({ userId }) => userId)
}

/** The ids under `key` in a call's `mem`, all of the caller's company. */
export function colleaguesIn(call: Call, key: 'user_id' | 'workNo'): string[] {
  const ids = objects(call, 'mem').map((person) => text(person, key))
  const { currentCompanyId } = signedInUser(call)
  // A phone may remember somebody who has left since.
  const leavers = ids.filter((id) => !findMembership(call.world, id, currentCompanyId))
  if (leavers.length > 0)
    throw new Refusal(`所选人员【${leavers.map((id) => usernameOf(call.world, id)).join('、')}】不在本企业`)
  return [...new Set(ids)]
}

/** The picks in a save's `flow`. A node on which nobody was ever picked comes without `mem`. */
export function picksOf(call: Call, { flow }: ServedForm): Picks {
  const chosen = objects(call, 'flow').filter(
    ({ fields }) =>
      fields.mem !== undefined && flow.some((node) => node.isChosen && node.node_id === fields.node_id),
  )
  return Object.fromEntries(chosen.map((node) => [text(node, 'node_id'), colleaguesIn(node, 'workNo')]))
}
