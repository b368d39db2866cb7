// The flow that a form's record is going to take, with the people picked for it. `ProcessNodeBegin` draws it.
import { markRaw, ref, shallowReactive } from 'vue'
import type { AppType, FlowMember, FlowNode } from '@/server'
import { useMineStore } from '@/store'
import { choosePeople } from '../choosePeople'
import { firstPicks, flowToSend, withPeople, type Picks } from './picks'
import { recallPicks, rememberPicks } from './rememberedPicks'
import { useRecomputedFlow, type FlowSubject } from './useRecomputedFlow'

export function useFlowPreview() {
  const { company_id } = useMineStore().caller
  const { nodes, hasFailed, follow, getFlow, refeFlow, whenCurrent } = useRecomputedFlow()
  const appStyle = ref<AppType>()
  /** What the user has picked or removed on this form. It outlasts every recomputation. */
  const picked = shallowReactive(new Map<string, FlowMember[]>())
  let remembered: Picks = {}

  const picksOf = (node: FlowNode) => picked.get(node.node_id) ?? firstPicks(node, remembered)

  /** Begins with a form that has just been started or loaded. */
  function start(subject: FlowSubject): void {
    picked.clear()
    remembered = recallPicks(company_id)
    appStyle.value = subject.app_type
    follow(subject)
    void getFlow()
  }

  function setPicks({ node_id }: FlowNode, picks: FlowMember[]): void {
    picked.set(node_id, picks)
    rememberPicks(company_id, node_id, picks)
  }

  async function openMem(node: FlowNode): Promise<void> {
    const people = await choosePeople()
    if (people) setPicks(node, withPeople(picksOf(node) ?? [], people))
  }

  function deleApprovals(node: FlowNode, index: number): void {
    setPicks(node, picksOf(node)?.filter((_, place) => place !== index) ?? [])
  }

  /** The `flow` of a save, after the form has settled. False when it cannot be had, which has been shown. */
  async function flowForSave(): Promise<FlowNode[] | false> {
    return (await whenCurrent()) && flowToSend(nodes.value ?? [], picksOf)
  }

  return markRaw({
    start,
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
