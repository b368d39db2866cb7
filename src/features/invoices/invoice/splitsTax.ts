import type { Form, FormOptions } from '@/engines/forms'
import { taxSplit } from './taxSplit'

/** The `id`s of the fields that hold an amount, its rate and its parts. */
export interface AmountFields {
  amount: string
  rate: string
  net: string
  tax: string
}

/**
 * The tax follows the amount and the rate, whichever has been left. A part that was corrected by hand stands until one
 * of the two has really changed.
 */
export function splitsTax(getForm: () => Form, ids: AmountFields): Pick<FormOptions, 'cusBlur' | 'made'> {
  const cellOf = (id: string) => getForm().cells.value.find(({ field }) => field.id === id)
  const textOf = (id: string) => cellOf(id)?.text ?? ''
  // An empty amount that has been left reads "0", one that was typed as 0 "0.00".
  const isEmpty = (id: string) => ['', '0'].includes(textOf(id))

  function split(): void {
    const parts = taxSplit(textOf(ids.amount), textOf(ids.rate))
    if (!parts) return
    cellOf(ids.net)?.write(parts.net)
    cellOf(ids.tax)?.write(parts.tax)
  }

  return {
    cusBlur({ id }, isChanged) {
      if (id !== ids.amount && id !== ids.rate) return
      if (isChanged || isEmpty(ids.net) || isEmpty(ids.tax)) split()
    },
    made: [{ values: [ids.net, ids.tax], of: [ids.amount, ids.rate], make: split }],
  }
}
