import { amountOf, toFixedCopy } from '@/lib'
import type { FormField, ListRow } from '@/server'
import { Cell } from '../model/cell'
import { FIELD_ID, FIELD_SIGN } from '../model/knownFields'
import { faultInCell, type Fault } from '../model/submit'

/** The fields of one card. Only a new card starts with defaults, such as today's date and the user's own name. */
export function cardFields(header: readonly FormField[], stored?: ListRow, isReadOnly = false): FormField[] {
  return header.map((column) => ({
    ...column,
    ...(stored && { value: null, defaultTime: undefined, fromId: undefined }),
    ...(isReadOnly && { status: 0 }),
    ...(column.id === FIELD_ID.costSubject && Boolean(stored?.[column.field_sign]) && { isHidden: false }),
  }))
}

export const valuesOf = (fields: readonly FormField[]): ListRow =>
  Object.fromEntries(fields.map(({ field_sign, value }) => [field_sign, value]))

export function rowOfCard(fields: readonly FormField[], edited?: ListRow): ListRow {
  return { pk_id: edited?.pk_id ?? '', ...(edited?.id && { id: edited.id }), ...valuesOf(fields) }
}

export function faultOfCard(fields: readonly FormField[]): Fault | undefined {
  const missingText = ({ title }: FormField) => `${title}不能为空!`
  return fields.map((field) => faultInCell(new Cell(field), missingText)).find(Boolean)
}

/** In a budget change, a row's share of the contract and its subtotal follow each other. */
export function matchShareAndSubtotal(
  changed: FormField,
  fields: readonly FormField[],
  contractAmount: unknown,
): void {
  const [contract, typed] = [amountOf(contractAmount), amountOf(changed.value)]
  if (contract.eq(0)) return
  for (const field of fields) {
    const pair = [changed.field_sign, field.field_sign].join()
    if (pair === [FIELD_SIGN.contractShare, FIELD_SIGN.subtotal].join())
      new Cell(field).enter(toFixedCopy(contract.times(typed).div(100)))
    if (pair === [FIELD_SIGN.subtotal, FIELD_SIGN.contractShare].join())
      new Cell(field).enter(toFixedCopy(typed.times(100).div(contract)))
  }
}
