import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { deepCloneByJSON, isSameData } from '@/lib'
import type { FormField, RecordValues } from '@/server'
import { useMineStore } from '@/store'
import type { FlowConditions, FormOptions } from './formTypes'
import { FIELD_SIGN } from './model/knownFields'

/** The values that decide a form's flow. They are derived from the fields, so none can be missed. */
export function useConditions(fields: Ref<FormField[]>, { refeFlowFun, asksForStarter }: FormOptions) {
  const mine = useMineStore()
  const signs = shallowRef<readonly string[]>([])
  const namesStarter = ref(false)
  /** The values of a saved record. Some conditions stand only there, and in none of the fields. */
  const storedValues = shallowRef<RecordValues>({})
  /** The conditions right after the fields were loaded. */
  let first: FlowConditions | undefined

  const conditions = computed<FlowConditions>((before) => {
    const steering = fields.value.filter(({ field_sign }) => signs.value.includes(field_sign))
    const now: FlowConditions = {}
    for (const sign of signs.value) now[sign] = storedValues.value[sign] ?? undefined
    for (const { field_sign, value } of steering) now[field_sign] = value
    if (namesStarter.value && signs.value.includes(FIELD_SIGN.starter))
      now[FIELD_SIGN.starter] = mine.caller.uid
    // Equal conditions stay the same object, so that nobody hears of a change.
    return before && isSameData(before, now) ? before : deepCloneByJSON(now)
  })

  watch(conditions, (now) => now !== first && refeFlowFun?.(now))

  /** A picked project is a condition even if the application does not list it as one. */
  const includeProject = () => void (signs.value = [...signs.value, FIELD_SIGN.projectNumber])

  /** Derives the conditions from the fields that have just been set. From then on, another value is a change. */
  function followFields(condition_field: readonly string[] = [], values?: RecordValues): void {
    signs.value = condition_field
    storedValues.value = values ?? {}
    namesStarter.value = !values || asksForStarter === true
    first = conditions.value
  }

  return { conditions, storedValues, includeProject, followFields }
}
