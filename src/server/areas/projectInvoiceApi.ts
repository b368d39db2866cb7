import { get, shown } from '../bindings'
import type { InvoiceOverview, InvoiceRows, InvoiceRowsQuery, ProjectQuery } from '../types'

export const projectInvoiceApi = {
  api_getInvoiceData: shown(get<ProjectQuery, InvoiceOverview>('/api/invoice/index')),
  api_getInvoiceList: shown(get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/output')),
  api_getMaterialList: shown(get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/material')),
  api_getLaborList: shown(get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/labor')),
  api_getSubList: shown(get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/sub')),
  api_getOtherList: shown(get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/other')),
}
