import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { FormField } from '@/server'
import { useMineStore } from '@/store'
import type { FlowConditions, FormOptions } from './formTypes'
import { Cell } from './model/cell'
import { changeOf } from './model/comparisonFields'
import { FIELD_SIGN } from './model/knownFields'

/** The values that decide a form's flow. They are derived from the fields, so none can be missed. */
export function useConditions(fields: Ref<FormField[]>, { refeFlowFun, asksForStarter }: FormOptions) {
  const mine = useMineStore()
  const signs = shallowRef<readonly string[]>([])
  const namesStarter = ref(false)
  /** The values of a saved record. Some conditions stand only there, and in none of the fields. */
  const stored = shallowRef<FlowConditions>({})

  const isOwn = (field: FormField) => new Cell(field).isTouched

  const conditions = computed<FlowConditions>((before) => {
    const steering = fields.value.filter(({ field_sign }) => signs.value.includes(field_sign))
    const now: FlowConditions = {}
    for (const sign of signs.value) now[sign] = stored.value[sign] ?? undefined
    for (const { field_sign, value } of steering) now[field_sign] = value
    if (namesStarter.value && signs.value.includes(FIELD_SIGN.starter))
      now[FIELD_SIGN.starter] = mine.caller.uid
    return before && JSON.stringify(before) === JSON.stringify(now) ? before : deepCloneByJSON(now)
  })

  // Fields that have just been loaded are no change.
  watch([conditions, fields], ([now, held], [, heldBefore]) => held === heldBefore && refeFlowFun?.(now))

  /** A picked project is a condition even if the application does not list it as one. */
  const includeProject = () => void (signs.value = [...signs.value, FIELD_SIGN.projectNumber])

  return {
    conditions,
    stored,
    setConditionFields(
      condition_field: readonly string[] = [],
      isStart = false,
      values: FlowConditions = {},
    ): void {
      signs.value = condition_field
      stored.value = values
      // The user picked the project before a reload.
      if (fields.value.some((field) => field.field_sign === FIELD_SIGN.projectNumber && isOwn(field)))
        includeProject()
      namesStarter.value = isStart || asksForStarter === true
    },
    includeProject,
    /**
     * Whether a condition has changed since it was `loaded`, or was entered in a new record. Right after the form has begun,
     * this can only come from before a reload.
     */
    areOwn: (loaded: readonly FormField[]) =>
      fields.value.some((field, index) => {
        const before = loaded[index]
        return signs.value.includes(field.field_sign) && (before ? changeOf(before, field) : isOwn(field))
      }),
  }
}
