import { amountOf, finishedAmount, readAmount } from '../model/amounts'
import type { Cell } from '../model/cell'
import { FIELD_SIGN } from '../model/knownFields'
import type { Form } from '../useForm'

/** What an amount or a number does as its input is entered and left. */
export function useAmountInput(form: Form, getCell: () => Cell) {
  let atFocus: unknown

  function enter(): void {
    const cell = getCell()
    atFocus = cell.value
    if (cell.text === '0' || (cell.text === '0.00' && !cell.place)) cell.write('')
  }

  function leave(): void {
    const cell = getCell()
    const sign = cell.field.element === 'Num' ? cell.field.field_sign : ''
    if (sign === FIELD_SIGN.bankAccount) return
    if (sign === FIELD_SIGN.depositRatio) {
      if (cell.text === '') cell.write('0')
      return
    }
    const isChanged = readAmount(cell.value)?.eq(amountOf(atFocus)) === false
    cell.write(finishedAmount(cell.value))
    form.options.cusBlur?.(cell.field, isChanged)
  }

  return { enter, leave }
}
