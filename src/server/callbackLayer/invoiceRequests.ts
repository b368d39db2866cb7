import { callback } from '../bindings'
import type {
  InvoiceGroups,
  InvoiceGroupsQuery,
  InvoiceKind,
  InvoiceRecord,
  InvoiceSave,
  InvoicesQuery,
  ListedInvoices,
  RecognisedInvoice,
} from '../types'

const save = (path: string) => callback<InvoiceSave>('write', `/application/ticket/${path}`, 'showLoading', 'successTip')

export const invoiceRequests = {
  fetchGroups: callback<InvoiceGroupsQuery, InvoiceGroups>('get', '/application/ticket/group_list', 'showLoading'),
  fetchInvoices: callback<InvoicesQuery, ListedInvoices>('get', '/application/ticket/ticket_list', 'showLoading'),
  fetchInvoice: callback<{ id: string; type: InvoiceKind }, InvoiceRecord>('get', '/application/ticket/detail', 'showLoading'),
  recognise: callback<{ url: string }, RecognisedInvoice>('ask', '/application/ticket/ocr'),
  save: { cl: save('store'), lw: save('store_lw'), fb: save('store_fb'), qt: save('store_other') },
  removeFromPool: callback<{ id: string }>('change', '/application/ticket/pool_del', 'typeRequest', 'showLoading', 'successTip'),
  remove: callback<{ type: InvoiceKind; id: string }>('change', '/application/ticket/del', 'showLoading', 'successTip'),
}
