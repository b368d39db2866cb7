// A record's way through its flow. Each action changes the nodes; `advance` then asks whoever is next.
import { SECOND } from '../../../src/lib/time.ts'
import { Refusal, signedInUser, text, type Call } from '../../call.ts'
import { sendMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import type { NodeDefinition } from '../applications/forms/fields.ts'
import { findMembership, membersOf } from '../companies/world.ts'
import { holdersOf, routeOf, START, type Picks } from './flowRoutes.ts'
import { summaryOf } from './flowViews.ts'
import { applicationOfRecord } from './savedRecords.ts'
import type { RunNode, RunStep, SavedRecord } from './world.ts'

export const STATUS = {
  asked: 0,
  waiting: 1,
  rejected: 2,
  withdrawn: 3,
  voided: 10,
  handedOver: 20,
  passed: 100,
}

/** One person's place in a running flow. */
export interface Turn {
  world: World
  record: SavedRecord
  node: RunNode
  step: RunStep
}

type NodeHead = Pick<RunNode, 'node_id' | 'step_name' | 'step_type'> & Partial<Pick<RunNode, 'act_type'>>

export function turnsOf(world: World, record: SavedRecord): Turn[] {
  return record.flow.flatMap((node) => node.steps.map((step) => ({ world, record, node, step })))
}

function ownTurns(call: Call): Turn[] {
  const { id } = signedInUser(call)
  return call.world.records
    .flatMap((record) => turnsOf(call.world, record))
    .filter(({ step }) => step.userId === id)
}

function found(turn: Turn | undefined): Turn {
  if (!turn) throw new Refusal('流程不存在，或您不是该流程的办理人')
  return turn
}

export const findNode = (call: Call) =>
  found(ownTurns(call).find(({ node }) => node.id === text(call, 'run_flow_id')))

export const findStep = (call: Call) =>
  found(ownTurns(call).find(({ step }) => step.id === text(call, 'run_flow_step_id')))

export const isDue = ({ step }: Turn) => step.status === STATUS.asked

function newStep(world: World, userId: string): RunStep {
  return { id: nextId(world), userId, status: STATUS.waiting, opinion: '', time: 0 }
}

function newNode(
  world: World,
  { node_id, step_name, step_type, act_type = '' }: NodeHead,
  people: string[],
): RunNode {
  const steps = people.map((userId) => newStep(world, userId))
  return { id: nextId(world), node_id, step_name, step_type, act_type, steps }
}

/** A node at which nobody stands is left out. */
function nodesFor(
  world: World,
  record: SavedRecord,
  definition: NodeDefinition,
  picks: Picks = {},
): RunNode[] {
  const { companyId } = applicationOfRecord(world, record)
  const people = picks[definition.node_id] ?? holdersOf(world, companyId, definition)
  return people.length > 0 ? [newNode(world, definition, people)] : []
}

function note({ world, record, step }: Turn, deed: string, memo = ''): void {
  const msg = `${usernameOf(world, step.userId)} ${deed}${memo && `：${memo}`}`
  record.log.push({ msg, update_time: Math.floor(world.now() / SECOND) })
}

const namesOf = (world: World, people: string[]) => people.map((id) => usernameOf(world, id)).join('、')

const stamp = ({ world, step }: Pick<Turn, 'world' | 'step'>, status: number, opinion: string) =>
  Object.assign(step, { status, opinion, time: world.now() })

/** What a to-do tells of its record. */
const wordsOf = (world: World, record: SavedRecord) => ({
  content: summaryOf(applicationOfRecord(world, record).form, record),
  is_urgent: record.isUrgent ? (1 as const) : (0 as const),
})

function ask({ world, record, node, step }: Turn): void {
  const { companyId: company_id, app_name, custom_url } = applicationOfRecord(world, record)
  const name = usernameOf(world, record.userId)
  const isReader = node.step_type === 'notifier'
  step.isAsked = true
  if (!isReader) step.status = STATUS.asked
  sendMessage(world, step.userId, 'backlog', {
    company_id,
    name,
    app_name,
    title: `${name}提交的${app_name}`,
    ...wordsOf(world, record),
    genre: isReader ? 2 : 1,
    icon: isReader ? 'notifier' : 'approve',
    url: custom_url ?? '/pages/home/examine',
    skip_id: record.id,
    run_flow_id: node.id,
    run_flow_step_id: step.id,
  })
}

/** Who tried to open the record while it was deleted has no to-do about it any more. */
export function askAgain(world: World, record: SavedRecord): void {
  // Somebody may have left meanwhile.
  if (record.status === 0) advance(world, record)
  const isToBeRead = ({ node, step }: Turn) =>
    node.step_type === 'notifier' && step.isAsked && step.status === STATUS.waiting
  const hasTodo = ({ step }: Turn) =>
    world.messages.some(({ record: todo }) => todo.run_flow_step_id === step.id && todo.status === 1)
  for (const turn of turnsOf(world, record))
    if ((isDue(turn) || isToBeRead(turn)) && !hasTodo(turn)) ask(turn)
}

function isBehind({ steps, act_type }: RunNode): boolean {
  const statuses = steps.map(({ status }) => status).filter((status) => status !== STATUS.handedOver)
  if (statuses.includes(STATUS.rejected)) return true
  return act_type === 'or'
    ? statuses.includes(STATUS.passed)
    : statuses.every((status) => status === STATUS.passed)
}

/**
 * All to-dos of a record tell what it says now. What nobody has to decide any more is none, whichever way it was settled.
 */
export function settleTodos(world: World, record: SavedRecord): void {
  const words = wordsOf(world, record)
  const due = new Set(
    turnsOf(world, record)
      .filter(isDue)
      .map(({ step }) => step.id),
  )
  for (const { record: todo } of world.messages) {
    if (todo.skip_id !== record.id || !todo.run_flow_step_id) continue
    Object.assign(todo, words)
    if (todo.genre === 1 && !due.has(todo.run_flow_step_id)) todo.status = 2
  }
}

const companyOf = ({ world, record }: Pick<Turn, 'world' | 'record'>) =>
  applicationOfRecord(world, record).companyId

const hasLeft = (turn: Turn) => !findMembership(turn.world, turn.step.userId, companyOf(turn))

const standsAt = ({ steps }: RunNode, person: string) =>
  steps.some(({ userId, status }) => userId === person && status !== STATUS.handedOver)

function replace(turn: Turn, people: string[], memo: string): void {
  const { world, node } = turn
  stamp(turn, STATUS.handedOver, memo)
  note(turn, `移办给${namesOf(world, people)}`, memo)
  const added = people.filter((userId) => !standsAt(node, userId))
  node.steps.push(...added.map((userId) => newStep(world, userId)))
}

/** What somebody would have to decide who has left the company falls to its main administrator, who can hand it on. */
function replaceLeavers(world: World, record: SavedRecord): void {
  const heir = membersOf(world, companyOf({ world, record })).find(({ isMaster }) => isMaster)
  const isOpen = ({ node, step: { status } }: Turn) =>
    node.step_type === 'approver' && (status === STATUS.asked || status === STATUS.waiting) && !isBehind(node)
  for (const turn of turnsOf(world, record))
    if (heir && isOpen(turn) && hasLeft(turn)) replace(turn, [heir.userId], '已离开企业')
}

/** Readers are told in passing. The first node that is undecided holds the flow. */
function advance(world: World, record: SavedRecord): void {
  replaceLeavers(world, record)
  const holding = record.flow.find((node) => node.step_type !== 'notifier' && !isBehind(node))
  const reached = holding ? record.flow.indexOf(holding) : record.flow.length
  for (const turn of turnsOf(world, record)) {
    const { node, step } = turn
    if (node.step_type === 'notifier') {
      if (!step.isAsked && !hasLeft(turn) && record.flow.indexOf(node) < reached) ask(turn)
    } else if (node === holding) {
      if (step.status === STATUS.waiting) ask(turn)
    } else if (isDue(turn)) step.status = STATUS.waiting
  }
  record.status = holding ? 0 : STATUS.passed
  settleTodos(world, record)
}

/** For when somebody has left the company. */
export function advanceAll(world: World, companyId: string): void {
  for (const record of world.records)
    if (record.status === 0 && companyOf({ world, record }) === companyId) advance(world, record)
}

/** Starts the flow, or starts it anew after an edit. */
export function startFlow(world: World, record: SavedRecord, picks: Picks): void {
  const route = routeOf(applicationOfRecord(world, record).form, record.main)
  const step = stamp({ world, step: newStep(world, record.userId) }, STATUS.passed, '')
  const node = { ...newNode(world, START, []), steps: [step] }
  note({ world, record, node, step }, record.flow.length > 0 ? '修改后重新提交' : '提交了申请')
  record.flow = [node, ...route.flatMap((definition) => nodesFor(world, record, definition, picks))]
  advance(world, record)
}

/** Lays the way ahead anew for the record's present values. Picked people stay, and countersigns where they are. */
export function reroute({ world, record, node }: Turn): void {
  const { form } = applicationOfRecord(world, record)
  const order = [START, ...form.flow].map(({ node_id }) => node_id)
  const ahead = record.flow.splice(record.flow.indexOf(node) + 1)
  const reached = record.flow.map(({ node_id }) => order.indexOf(node_id)).filter((place) => place >= 0)
  const way = routeOf(form, record.main)
    .filter(({ node_id }) => order.indexOf(node_id) > (reached.at(-1) ?? 0))
    .flatMap((next) => ahead.find(({ node_id }) => node_id === next.node_id) ?? nodesFor(world, record, next))
  for (const [place, added] of ahead.entries()) {
    if (order.includes(added.node_id)) continue
    const before = ahead.slice(0, place).filter((held) => way.includes(held))
    way.splice(way.findIndex((held) => held === before.at(-1)) + 1, 0, added)
  }
  record.flow.push(...way)
}

export function pass(turn: Turn, opinion: string): void {
  stamp(turn, STATUS.passed, opinion)
  note(turn, `通过了【${turn.node.step_name}】`, opinion)
  advance(turn.world, turn.record)
}

export function defer(turn: Turn, memo: string): void {
  stamp(turn, STATUS.asked, `暂缓${memo && `，${memo}`}`)
  note(turn, '暂缓了审批', memo)
}

export function markRead(turn: Turn): void {
  if (turn.node.step_type !== 'notifier' || turn.step.status !== STATUS.waiting) return
  stamp(turn, STATUS.passed, '')
  note(turn, '已阅读')
}

function insert({ world, record, node }: Turn, side: 'before' | 'after', ...added: RunNode[]): void {
  record.flow.splice(record.flow.indexOf(node) + (side === 'after' ? 1 : 0), 0, ...added)
  advance(world, record)
}

export function countersign(
  turn: Turn,
  side: 'before' | 'after',
  head: Omit<NodeHead, 'step_type'>,
  people: string[],
  memo: string,
): void {
  note(turn, `${side === 'before' ? '前' : '后'}加签给${namesOf(turn.world, people)}`, memo)
  insert(turn, side, newNode(turn.world, { ...head, step_type: 'approver' }, people))
}

export function sendToRead(turn: Turn, people: string[], memo: string): void {
  const head = { node_id: `read${nextId(turn.world)}`, step_name: '送阅', step_type: 'notifier' } as const
  note(turn, `送阅至${namesOf(turn.world, people)}`, memo)
  insert(turn, 'before', newNode(turn.world, head, people))
  // The phone marks its to-do as handled, but the step is still to be decided.
  ask(turn)
}

/** What has happened stays. The nodes from `target` to this one follow once more. */
export function reject(turn: Turn, target: RunNode, memo: string): void {
  const { world, record, node } = turn
  const way = record.flow.slice(record.flow.indexOf(target), record.flow.indexOf(node) + 1)
  // After an earlier rejection a node is there twice.
  const again = [...new Map(way.map((held) => [held.node_id, held])).values()].map((held) => {
    const people = held.steps.filter(({ status }) => status !== STATUS.handedOver).map(({ userId }) => userId)
    const isStart = held.step_type === 'start'
    return newNode(world, isStart ? { ...held, step_name: '重新提交', step_type: 'approver' } : held, people)
  })
  stamp(turn, STATUS.rejected, memo)
  note(turn, `驳回至【${target.step_name}】`, memo)
  insert(turn, 'after', ...again)
}

export function handOver(turn: Turn, people: string[], memo: string): void {
  const { world, record, node } = turn
  if (people.some((userId) => standsAt(node, userId))) throw new Refusal('所选人员已是该节点的审批人')
  replace(turn, people, memo)
  advance(world, record)
}

/** Somebody has refused it, so it goes on with a new flow only. */
export const wasRefused = ({ flow }: SavedRecord) =>
  flow.some(({ steps }) => steps.some(({ status }) => status === STATUS.rejected))

/** Its submitter may modify or void a record until somebody has passed it since it was last submitted. */
export function mayChange({ userId: submitter, status, flow }: SavedRecord, userId: string): boolean {
  const start = flow.map(({ node_id }) => node_id).lastIndexOf(START.node_id)
  const decisions = flow.slice(start + 1).filter(({ step_type }) => step_type === 'approver')
  const isUndecided = decisions.flatMap(({ steps }) => steps).every((step) => step.status !== STATUS.passed)
  return submitter === userId && status !== STATUS.voided && isUndecided
}

/** The submitter takes the record back. Whoever was to decide no longer has to. */
export function repeal(world: World, record: SavedRecord): void {
  const turns = turnsOf(world, record)
  for (const turn of turns.filter(isDue)) stamp(turn, STATUS.voided, '')
  if (turns[0]) note(turns[0], '作废了申请')
  record.status = STATUS.voided
  settleTodos(world, record)
}
