import { amountOf, amountToEdit, finishedAmount, isEmpty, plainAmount, readAmount } from '@/lib'
import type { Cell } from '../model/cell'
import { FIELD_SIGN } from '../model/knownFields'
import { holdsAmount } from '../model/values'
import type { FormInside } from '../useForm'

/** What an amount or a number does as its input is entered and left. */
export function useAmountInput(form: FormInside, getCell: () => Cell) {
  let atFocus: unknown
  let firstText = ''

  function enter(): void {
    const cell = getCell()
    atFocus = cell.value
    firstText = amountToEdit(cell.value)
    if (cell.text !== firstText) cell.compute(firstText)
  }

  function leave(): void {
    const cell = getCell()
    const { field } = cell
    const isRatio = field.element === 'Num' && field.field_sign === FIELD_SIGN.bondRatio
    const isChanged = readAmount(cell.value)?.eq(amountOf(atFocus)) === false
    // If the user has typed nothing, the old value returns: no third decimal is rounded away, and "0.00" stays.
    if (cell.text === firstText && !isEmpty(atFocus)) cell.compute(atFocus)
    else if (isRatio) cell.compute(plainAmount(cell.text) || '0')
    else if (holdsAmount(field)) cell.compute(finishedAmount(cell.value))
    if (holdsAmount(field) && !isRatio) form.options.cusBlur?.(field, isChanged)
  }

  return { enter, leave }
}
