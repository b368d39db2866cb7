import { get } from '../bindings'

/** A project's invoices. */
export const projectInvoiceApi = {
  api_getInvoiceData: get('/api/invoice/index', 'loading'),
  api_getInvoiceList: get('/api/invoice/output', 'loading'),
  api_getMaterialList: get('/api/invoice/material', 'loading'),
  api_getLaborList: get('/api/invoice/labor', 'loading'),
  api_getSubList: get('/api/invoice/sub', 'loading'),
  api_getOtherList: get('/api/invoice/other', 'loading'),
}
