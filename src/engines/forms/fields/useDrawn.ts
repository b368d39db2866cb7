import { watch } from 'vue'
import { useGradually } from '@/widgets'
import { useOwnForm } from '../useForm'

export const SCREENFUL = 16

/** As many of a form's items as are drawn so far, where each item makes `linesEach` lines. */
export function useDrawn<Item>(getItems: () => readonly Item[], linesEach = 1, form = useOwnForm()) {
  const step = Math.ceil(SCREENFUL / Math.max(linesEach, 1))
  const { drawn, drawAll } = useGradually(getItems, step, { longestStep: 3 * step })
  watch(form.isWhole, (isWhole) => isWhole && drawAll(), { immediate: true })
  return drawn
}
