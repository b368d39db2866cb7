import type { InjectionKey } from 'vue'

/** Closes the `PopupLayer` around a component. */
export const CLOSE_LAYER: InjectionKey<() => void> = Symbol('close layer')
