import { computed, reactive, ref, watch } from 'vue'
import type { ConstructionAnalysisData, Problem, ProblemLists } from '@/server'

const STEP = 3
const NONE: Required<ProblemLists> = { rectification: [], notRectification: [] }

/** The problems of one kind, mended or not, three at a time. A list that was once pulled to its end stays whole. */
export function useProblemLists(getData: () => ConstructionAnalysisData | undefined) {
  /** Quality, safety, complaints. */
  const kind = ref(0)
  const isMended = ref(false)
  const count = ref(STEP)
  const whole = reactive(new Set<readonly Problem[]>())

  const kinds = computed(() => {
    const { quality, safety, complaint } = getData() ?? {}
    return [quality, safety, complaint].map((lists) => ({ ...NONE, ...lists }))
  })
  const lists = computed(() => kinds.value[kind.value] ?? NONE)
  const list = computed(() => (isMended.value ? lists.value.rectification : lists.value.notRectification))
  const isWhole = computed(() => list.value.length <= STEP || whole.has(list.value))

  function showMore() {
    count.value += STEP
    if (count.value >= list.value.length) whole.add(list.value)
  }

  watch(kind, () => (isMended.value = false))
  watch(list, () => (count.value = STEP))

  return {
    kind,
    isMended,
    kinds,
    lists,
    isWhole,
    shown: computed(() => (isWhole.value ? list.value : list.value.slice(0, count.value))),
    showMore,
  }
}
