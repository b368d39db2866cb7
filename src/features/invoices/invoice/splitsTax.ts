import type { Form, FormOptions } from '@/engines/forms'
import type { FormField, InvoiceValues } from '@/server'
import { savedValues } from '../savedValues'
import { taxSplit } from './taxSplit'

/** The `id`s of the fields that hold an amount, its rate and its parts. */
interface AmountFields {
  amount: string
  rate: string
  net: string
  tax: string
}

/** Splits the amount when the amount or the rate changes. Until then, parts that the user has corrected by hand stay. */
export function splitsTax(getForm: () => Form, ids: AmountFields) {
  const cellOf = (id: string) => getForm().cells.value.find(({ field }) => field.id === id)
  const textIn = (id: string) => cellOf(id)?.text ?? ''
  /** A field that was emptied reads "0". For the tax, the user may mean 0. */
  const lacksPart = () => ['', '0'].includes(textIn(ids.net)) || textIn(ids.tax) === ''

  function partsOf(fields: readonly FormField[]) {
    const { [ids.amount]: amount = '', [ids.rate]: rate = '' } = savedValues(fields)
    return taxSplit(amount, rate)
  }

  function split(): void {
    const parts = partsOf(getForm().fields.value)
    if (!parts) return
    cellOf(ids.net)?.compute(parts.net)
    cellOf(ids.tax)?.compute(parts.tax)
    // Without a rate, the amount was split at 0 %.
    if (textIn(ids.rate) === '') cellOf(ids.rate)?.compute('0')
  }

  const rules: FormOptions = {
    cusBlur({ id }, isChanged) {
      if (id !== ids.amount && id !== ids.rate) return
      if (isChanged || lacksPart()) split()
    },
    formulas: {
      [ids.net]: (fields) => partsOf(fields)?.net,
      [ids.tax]: (fields) => partsOf(fields)?.tax,
    },
  }

  /** A photo or a saved record may hold only the total, as a taxi's receipt does. Then the app computes the parts. */
  function splitTotal(found: InvoiceValues): void {
    const isTold = (id: string) => (found[id] ?? '') !== ''
    if (isTold(ids.amount) && !isTold(ids.net) && !isTold(ids.tax)) split()
  }

  return { rules, splitTotal }
}
