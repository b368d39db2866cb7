import { deepCloneByJSON, toFixedCopy, type Amount } from '@/lib'
import { FIELD_SIGN } from './knownFields'

interface Field {
  field_sign: string
  value?: unknown
  isHidden?: boolean | 0 | 1
}

const BLANK_WHEN_EMPTY: string[] = [FIELD_SIGN.remark, FIELD_SIGN.depositTransfer]

/** A copy of the fields in the form that the edit log compares, so that a mere spelling is no change. */
export function handleValue<F extends Field>(fields: F[]): F[] {
  return deepCloneByJSON(fields).map((field) => {
    if (BLANK_WHEN_EMPTY.includes(field.field_sign)) return { ...field, value: field.value || '' }
    if (field.field_sign !== FIELD_SIGN.budgetAmount) return field
    return { ...field, isHidden: false, value: toFixedCopy(field.value as Amount) }
  })
}
