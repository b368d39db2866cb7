// The nodes whose people the submitter picks. The picks are kept beside the server's nodes, by `node_id`.
import { deepCloneByJSON, isObject } from '@/lib'
import type { FlowChoice, FlowMember, FlowNode } from '@/server'
import { withoutRepeats } from '../choosePeople'
import { hasHandedOver, idOf, isNotifier, isStart, membersOf, nameOf } from '../flow/flowNodes'

export type Picks = Partial<Record<string, FlowMember[]>>

export function choiceOf({ mem }: FlowNode): FlowChoice | undefined {
  return mem && !Array.isArray(mem) && mem.multi ? mem : undefined
}

/** The preset people of a node. Some servers put them beside `range`, others into it. */
function presetsOf(choice: FlowChoice): FlowMember[] {
  const entries = [choice, choice.range ?? {}].flatMap((holder) => Object.values<unknown>({ ...holder }))
  const people = entries.filter((entry): entry is FlowMember => isObject(entry) && Boolean(entry.user_id))
  return people.map((person) => ({ ...person, workNo: person.user_id }))
}

/** What a node starts with: the picks of last time, then its preset readers. Nothing while there is neither. */
export function firstPicks(node: FlowNode, remembered: Picks): FlowMember[] | undefined {
  const choice = choiceOf(node)
  if (!choice) return undefined
  const picks = remembered[node.node_id] ?? choice.range?.approvals
  const presets = isNotifier(node) ? presetsOf(choice) : []
  return presets.length > 0 ? withoutRepeats([...(picks ?? []), ...presets], idOf) : picks
}

export function withPeople(picks: readonly FlowMember[], people: readonly FlowMember[]): FlowMember[] {
  const added = people.map((person): FlowMember => ({
    personalPhoto: '',
    userName: nameOf(person),
    workNo: idOf(person),
    avatar: person.avatar,
  }))
  return withoutRepeats([...picks, ...added], idOf)
}

/** The people of a running flow, without those who have handed it on. If a node has run twice, its last turn counts. */
export function picksIn(flow: readonly FlowNode[]): Picks {
  const peopleOf = (node: FlowNode) => membersOf(node).filter((member) => !hasHandedOver(member))
  return Object.fromEntries(flow.map((node) => [node.node_id, withPeople([], peopleOf(node))]))
}

function nodeClassOf(node: FlowNode): string {
  if (isStart(node)) return ' card-start'
  return isNotifier(node) ? ' card-read' : ''
}

/** The `flow` of a save. A node on which nobody was ever picked goes without `mem`. */
export function flowToSend(
  nodes: readonly FlowNode[],
  picksOf: (node: FlowNode) => FlowMember[] | undefined,
): FlowNode[] {
  const sent = nodes.map((node) => ({
    ...node,
    nodeClass: nodeClassOf(node),
    mem: choiceOf(node) ? picksOf(node) : node.mem,
  }))
  return deepCloneByJSON(sent)
}
