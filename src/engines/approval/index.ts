export { choosePeople, withoutRepeats } from './choosePeople'
export { askOwnFlows, fetchOwnFlows } from './fetchOwnFlows'
export {
  canRejectTo,
  hasHandedOver,
  hasPassed,
  hasRefused,
  idOf,
  isCirculation,
  isNotifier,
  lookOf,
  markOf,
  membersOf,
  withStarter,
} from './flow/flowNodes'
export { default as FlowTabs } from './FlowTabs.vue'
export { default as ProcessNodeBegin } from './preview/ProcessNodeBegin.vue'
export { useFlowPreview } from './preview/useFlowPreview'
export { useRecomputedFlow, type FlowForSave } from './preview/useRecomputedFlow'
export { default as Reply } from './reply/Reply.vue'
