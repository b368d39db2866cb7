// The flow that a form's record is going to take, with the people picked for it. `ProcessNodeBegin` draws it.
import { markRaw, ref, shallowReactive } from 'vue'
import type { AppType, FlowMember, FlowNode, FlowQuery } from '@/server'
import { onAppReturn, onOutdated, onSuspend, useOwnPage } from '@/shell'
import { useCaller } from '@/store'
import { choosePeople } from '../choosePeople'
import { hasRefused, idOf, isCirculation, membersOf } from '../flow/flowNodes'
import { choiceOf, firstPicks, flowToSend, picksIn, withPeople, type Picks } from './picks'
import { recallPicks, rememberPicks } from './rememberedPicks'
import { useRecomputedFlow, type FlowForSave, type FlowOptions } from './useRecomputedFlow'

export function useFlowPreview({
  alwaysSent = false,
  ...options
}: FlowOptions & { alwaysSent?: boolean } = {}) {
  const caller = useCaller()
  const { takeKept } = useOwnPage()
  const recomputed = useRecomputedFlow(options)
  const { nodes, hasFailed, setQuestion, getFlow, refeFlow, hasMoved } = recomputed
  const appStyle = ref<AppType>()
  /** What the user has picked or removed on this form. It outlasts every recomputation. */
  const picked = shallowReactive(new Map<string, FlowMember[]>())
  let remembered: Picks = {}
  /** Of a record that is being modified: the people of its running flow. */
  let submitted: Picks | undefined
  /** Somebody has refused the record, so it needs a new flow to go on. */
  let isSentBack = false

  onSuspend(() => (picked.size > 0 ? { picks: Object.fromEntries(picked) } : undefined))
  onOutdated(recomputed.refresh)
  onAppReturn(recomputed.refresh)

  function picksOf(node: FlowNode): FlowMember[] | undefined {
    return picked.get(node.node_id) ?? submitted?.[node.node_id] ?? firstPicks(node, remembered)
  }

  /** Call this after the form has been started or loaded. A record that is being modified brings its running `flow`. */
  function start(
    { app_type, ...query }: FlowQuery & { app_type: AppType },
    flow?: readonly FlowNode[],
  ): void {
    picked.clear()
    const kept = (takeKept('picks') ?? {}) as Record<string, FlowMember[]>
    for (const [node_id, picks] of Object.entries(kept)) picked.set(node_id, picks)
    remembered = recallPicks(caller.company_id)
    noteRunningFlow(flow)
    appStyle.value = app_type
    setQuestion(query, flow !== undefined || !isCirculation(app_type))
    void getFlow()
  }

  /** Takes the present running flow before a save, since somebody else may have picked other people for it. */
  function noteRunningFlow(flow?: readonly FlowNode[]): void {
    submitted = flow && picksIn(flow)
    isSentBack = flow?.flatMap(membersOf).some(hasRefused) ?? false
  }

  /** The form still shows the running flow. Unless it is `alwaysSent`, a save then sends none, since that would start it anew. */
  function isAsSubmitted(): boolean {
    const idsOf = (people: FlowMember[] = []) => people.map(idOf).join()
    const isKept = (node: FlowNode) => idsOf(picksOf(node)) === idsOf(submitted?.[node.node_id])
    return (
      submitted !== undefined &&
      !isSentBack &&
      !hasMoved() &&
      (nodes.value ?? []).filter(choiceOf).every(isKept)
    )
  }

  function setPicks({ node_id }: FlowNode, picks: FlowMember[]): void {
    picked.set(node_id, picks)
    rememberPicks(caller.company_id, node_id, picks)
  }

  async function openMem(node: FlowNode): Promise<void> {
    const people = await choosePeople()
    if (people) setPicks(node, withPeople(picksOf(node) ?? [], people))
  }

  function deleApprovals(node: FlowNode, index: number): void {
    setPicks(node, picksOf(node)?.filter((_, place) => place !== index) ?? [])
  }

  async function flowForSave(): Promise<FlowForSave | false> {
    if (!(await recomputed.whenComputed())) return false
    return isAsSubmitted() && !alwaysSent ? {} : { flow: flowToSend(nodes.value ?? [], picksOf) }
  }

  return markRaw({
    start,
    noteRunningFlow,
    refeFlow,
    flowForSave,
    nodes,
    hasFailed,
    appStyle,
    getFlow,
    picksOf,
    openMem,
    deleApprovals,
  })
}

export type FlowPreview = ReturnType<typeof useFlowPreview>
