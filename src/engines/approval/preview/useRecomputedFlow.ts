import { onScopeDispose, readonly, ref, shallowRef } from 'vue'
import type { FlowConditions } from '@/engines/forms'
import { debounce } from '@/lib'
import { companyApplicationApi, reportUnhandled, type FlowNode, type FlowQuery } from '@/server'
import { holdMask } from '@/shell'

const WAIT = 500

/** What a save sends about the flow. Without `flow`, the running flow goes on. */
export interface FlowForSave {
  flow?: FlowNode[]
}

export interface FlowOptions {
  /** The flow is that of the project picked in the form, not of the project with which the form began. */
  followsProject?: boolean
}

/** The flow that the server computes for a form's conditions. Give `refeFlow` to the form as its `refeFlowFun`. */
export function useRecomputedFlow({ followsProject }: FlowOptions = {}) {
  /** The newest answer, once there is one. */
  const nodes = shallowRef<FlowNode[]>()
  const hasFailed = ref(false)
  let firstQuestion: FlowQuery | undefined
  let question: FlowQuery | undefined
  let followsConditions = false
  /** `nodes` are not the answer to `question`. */
  let isStale = false
  /** The request for `question`, while it runs. */
  let running: Promise<boolean> | undefined

  async function request(asked: FlowQuery): Promise<boolean> {
    hasFailed.value = false
    try {
      const { data } = await companyApplicationApi.api_runFlow_flow(asked)
      if (asked === question) {
        nodes.value = data
        isStale = hasFailed.value = false
      }
      return true
    } catch (error) {
      reportUnhandled(error)
      if (asked === question) hasFailed.value = isStale
      return false
    } finally {
      if (asked === question) running = undefined
    }
  }

  /** Asks now. Tells whether an answer came; a failure has been shown. */
  async function getFlow(): Promise<boolean> {
    getFlowSoon.cancel()
    if (!question) return false
    isStale = true
    return (running ??= request(question))
  }

  /** Asks beside the user's work whether the flow or an approver has changed. On a weak network, a save must not wait for that. */
  const refresh = () => question && request(question)

  const getFlowSoon = debounce(() => void getFlow(), WAIT)

  /** Begins anew with the conditions that the form starts with, and asks nothing yet. */
  function setQuestion(query: FlowQuery, isRecomputed: boolean): void {
    getFlowSoon.cancel()
    question = firstQuestion = query
    running = undefined
    isStale = false
    followsConditions = isRecomputed
    nodes.value = undefined
    hasFailed.value = false
  }

  function refeFlow(flow_condition: FlowConditions): void {
    if (!question || !followsConditions) return
    const picked = followsProject && flow_condition.project_sn
    question = { ...question, flow_condition, ...(typeof picked === 'string' && { project_sn: picked }) }
    running = undefined
    isStale = true
    getFlowSoon()
  }

  /** Waits for the flow of the present conditions. Gives false after a failure, which has been shown. */
  async function whenComputed(): Promise<boolean> {
    const mask = isStale ? holdMask() : undefined
    let isAnswered = true
    while (isStale && isAnswered) isAnswered = await getFlow()
    mask?.release()
    return isAnswered
  }

  onScopeDispose(getFlowSoon.cancel)

  return {
    nodes,
    hasFailed: readonly(hasFailed),
    setQuestion,
    getFlow,
    refresh,
    refeFlow,
    whenComputed,
    /** For a save, after the form has settled. */
    flowForSave: async (): Promise<FlowForSave | false> => (await whenComputed()) && { flow: nodes.value },
    hasMoved: () => question !== firstQuestion,
  }
}
