// From an entry of my flows or of the recycle bin to the page that shows it.
import { pageDataTypeOf } from '@/engines/messages'
import type { FlowListItem, RecycleEntry } from '@/server'
import { readAddress, type Address } from '@/shell'

const DETAILS = 'pages/workbench/details'
const INVOICE_POOLS = ['pages/custom/invoicePool/personal', 'pages/custom/invoicePool/project']

/** The built-in applications with a detail page of their own. The others are a part of the common one. */
const DETAIL_PAGES: Partial<Record<string, string>> = {
  projectincome: 'pages/custom/projectincomeFill',
  budgetDetail: 'pages/custom/budgetChange/budgetDetail',
  guaranteeHandleDetail: 'pages/custom/guaranteeHandle/guaranteeHandleDetail',
  businessPlanDetail: 'pages/custom/businessPlan/businessPlanDetail',
}

export function myFlowDetailFn({ url = '', run_flow_id, run_flow_step_id, skip_id }: FlowListItem): Address {
  const [{ path, query }, step] = [readAddress(url), { run_flow_id, run_flow_step_id }]
  const pageDataType = pageDataTypeOf(path)
  if (!pageDataType) return { path, query: { ...query, ...step } }
  const customData = DETAIL_PAGES[pageDataType] ? undefined : { id: skip_id, run_flow_step_id }
  return { path: 'pages/home/examine', query: { ...step, pageDataType, customData } }
}

export function recycleDetailFn({
  url = '',
  id: recycleId,
  data_id: id,
  ca_id,
  app_id,
}: RecycleEntry): Address {
  const { path } = readAddress(url)
  if (INVOICE_POOLS.includes(path))
    return { path: 'pages/custom/invoicePool/invoiceInfo', query: { id, ca_id, app_id, recycleId } }

  const look = { ca_id, id, name: '详情', type: 'look', recycleId }
  const pageDataType = pageDataTypeOf(path)
  const ownPage = pageDataType ? DETAIL_PAGES[pageDataType] : DETAILS
  if (ownPage) return { path: ownPage, query: { ...look, app_id } }
  const application = pageDataType === 'repairApproval' ? { app_type: 2 } : { app_id }
  return { path: DETAILS, query: { ...look, ...application, pageDataType, customData: { id } } }
}
