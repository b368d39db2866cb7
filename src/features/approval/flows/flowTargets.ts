// From an entry of my flows or of the recycle bin to the page that shows it.
import { builtInAt, recordTarget } from '@/engines/applications'
import type { FlowListItem, RecycleEntry } from '@/server'
import { readAddress, type Address } from '@/shell'

export function myFlowDetailFn({ url = '', run_flow_id, run_flow_step_id, skip_id }: FlowListItem): Address {
  const { path, query } = readAddress(url)
  const step = { run_flow_id, run_flow_step_id }
  const { pageDataType, loadsBy } = builtInAt(path) ?? {}
  if (!pageDataType) return { path, query: { ...query, ...step } }
  const customData = loadsBy === 'record' ? { id: skip_id, run_flow_step_id } : undefined
  return { path: 'pages/home/examine', query: { ...step, pageDataType, customData } }
}

export function recycleDetailFn({
  url = '',
  id: recycleId,
  data_id: id,
  ca_id,
  app_id,
}: RecycleEntry): Address {
  return recordTarget(readAddress(url).path, { ca_id, id, app_id, recycleId })
}
