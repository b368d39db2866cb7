import { inject, type InjectionKey } from 'vue'

export const CLOSE_LAYER: InjectionKey<() => void> = Symbol('close layer')

/** The function that closes the `PopupLayer` around this component. */
export function useCloseLayer(): () => void {
  const close = inject(CLOSE_LAYER, undefined)
  if (!close) throw new Error('This component belongs inside a PopupLayer')
  return close
}
