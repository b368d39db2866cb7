import { FILL_PAGES } from '@/engines/applications'
import type { InvoiceKind, RecordPlace } from '@/server'
import type { Address, PagePath } from '@/shell'

/** From a project most records can only be looked at. */
const lookAt = (path: PagePath, { ca_id, id }: RecordPlace): Address => ({
  path,
  query: { ca_id, id, type: 'look', isproject: 'yes' },
})

export const detailsOf = (record: RecordPlace) => lookAt('pages/workbench/details', record)
export const invoiceOf = (kind: InvoiceKind, record: RecordPlace) => lookAt(FILL_PAGES[kind], record)
export const editableInvoiceOf = (kind: InvoiceKind, { ca_id, id }: RecordPlace): Address => ({
  path: FILL_PAGES[kind],
  query: { ca_id, id },
})
export const incomeOf = (record: RecordPlace) => lookAt('pages/custom/projectincomeFill', record)
