import type { ChipText } from '@/engines/forms'
import type { FormField, InvoiceKind } from '@/server'
import { CONTRACT, criterion, PROJECT } from '../register/filters'
import type { Grouping } from '../register/useRegister'
import { INVOICE_KINDS } from './invoiceKinds'

export function invoiceCriteria(kind: InvoiceKind): FormField[] {
  return [
    PROJECT,
    ...(INVOICE_KINDS[kind].contract ? [CONTRACT] : []),
    criterion('Textbox', 'seller', '销售方名称'),
    criterion('Data', 'kaipiaoriqi', '开票时间', { dataType: 'date' }),
    criterion('Data', 'create_time', '收票时间', { dataType: 'date' }),
  ]
}

export const INVOICE_GROUPINGS: readonly Grouping[] = [
  { name: '按开票时间分组', group_type: 2, criterion: 'kaipiaoriqi' },
  { name: '按销售方分组', group_type: 1, criterion: 'seller' },
  { name: '按收票时间分组', group_type: 3, criterion: 'create_time' },
]

/** In these lists, a range of days may have only one end. */
export const invoiceChip: ChipText = ({ field, value, value2 }) =>
  field.element === 'Data' ? [value, value2].filter(Boolean).join(' 至 ') : undefined
