import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { FormField } from '@/server'
import { useMineStore } from '@/store'
import type { FlowConditions, FormOptions } from './formTypes'
import { FIELD_SIGN } from './model/knownFields'

/** The values that decide a form's flow. They are derived from the fields, so none can be missed. */
export function useConditions(fields: Ref<FormField[]>, { refeFlowFun, asksForStarter }: FormOptions) {
  const mine = useMineStore()
  const signs = shallowRef<readonly string[]>([])
  const namesStarter = ref(false)

  const conditions = computed<FlowConditions>((before) => {
    const steering = fields.value.filter(({ field_sign }) => signs.value.includes(field_sign))
    const now = Object.fromEntries(steering.map(({ field_sign, value }) => [field_sign, value]))
    if (namesStarter.value && signs.value.includes(FIELD_SIGN.starter))
      now[FIELD_SIGN.starter] = mine.caller.uid
    return before && JSON.stringify(before) === JSON.stringify(now) ? before : deepCloneByJSON(now)
  })

  // Fields that have just been loaded are no change.
  watch([conditions, fields], ([now, held], [, heldBefore]) => held === heldBefore && refeFlowFun?.(now))

  return {
    conditions,
    follow(condition_field: readonly string[] = [], isStart = false): void {
      signs.value = condition_field
      namesStarter.value = isStart || asksForStarter === true
    },
    /** A project that has been picked counts, whether the application lists it or not. */
    includeProject: () => void (signs.value = [...signs.value, FIELD_SIGN.projectNumber]),
  }
}
