import { get } from '../bindings'
import type { InvoiceOverview, InvoiceRows, InvoiceRowsQuery, ProjectQuery } from '../types'

/** A project's invoices. */
export const projectInvoiceApi = {
  api_getInvoiceData: get<ProjectQuery, InvoiceOverview>('/api/invoice/index', 'loading'),
  api_getInvoiceList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/output', 'loading'),
  api_getMaterialList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/material', 'loading'),
  api_getLaborList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/labor', 'loading'),
  api_getSubList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/sub', 'loading'),
  api_getOtherList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/other', 'loading'),
}
