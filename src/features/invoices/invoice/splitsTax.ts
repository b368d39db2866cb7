import type { Form, FormOptions } from '@/engines/forms'
import type { InvoiceValues } from '@/server'
import { taxSplit } from './taxSplit'

/** The `id`s of the fields that hold an amount, its rate and its parts. */
interface AmountFields {
  amount: string
  rate: string
  net: string
  tax: string
}

/**
 * The tax follows the amount and the rate, whichever has been left. A part that was corrected by hand stands until one
 * of the two has really changed.
 */
export function splitsTax(getForm: () => Form, ids: AmountFields) {
  const cellOf = (id: string) => getForm().cells.value.find(({ field }) => field.id === id)
  const textIn = (id: string) => cellOf(id)?.text ?? ''
  /** An amount that was emptied reads "0". As a tax, this may be meant. */
  const lacksPart = () => ['', '0'].includes(textIn(ids.net)) || textIn(ids.tax) === ''

  function split(): void {
    const parts = taxSplit(textIn(ids.amount), textIn(ids.rate))
    if (!parts) return
    cellOf(ids.net)?.write(parts.net)
    cellOf(ids.tax)?.write(parts.tax)
    // Without a rate, it was split at 0.
    if (textIn(ids.rate) === '') cellOf(ids.rate)?.write('0')
  }

  const rules: FormOptions = {
    cusBlur({ id }, isChanged) {
      if (id !== ids.amount && id !== ids.rate) return
      if (isChanged || lacksPart()) split()
    },
    made: [{ values: [ids.net, ids.tax], of: [ids.amount, ids.rate], make: split }],
  }

  /** What has just been filled in may tell nothing but a total, as a taxi's receipt does. */
  function splitTotal(found: InvoiceValues): void {
    const isTold = (id: string) => (found[id] ?? '') !== ''
    if (isTold(ids.amount) && !isTold(ids.net) && !isTold(ids.tax)) split()
  }

  return { rules, splitTotal }
}
