import { get } from '../bindings'
import type { InvoiceOverview, InvoiceRows, InvoiceRowsQuery, ProjectQuery } from '../types'

export const projectInvoiceApi = {
  api_getInvoiceData: get<ProjectQuery, InvoiceOverview>('/api/invoice/index'),
  api_getInvoiceList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/output'),
  api_getMaterialList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/material'),
  api_getLaborList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/labor'),
  api_getSubList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/sub'),
  api_getOtherList: get<InvoiceRowsQuery, InvoiceRows>('/api/invoice/other'),
}
