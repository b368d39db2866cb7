// Built-in applications save each value under its `field_sign`. Rows go into `detail`, under the keys that `ListKeys` names.
import { transformSubmitData } from '@/engines/forms'
import type { ApplicationSubmitBody, DetailRecord, ListKeys, RecordView } from '@/server'
import type { RecordToSave } from './recordSource'

export function applicationSubmitBody(
  { ca_id, id, expedite_status, fields, flow }: RecordToSave,
  listKeys: ListKeys = {},
): ApplicationSubmitBody {
  const values: Record<string, unknown> = {}
  const detail: Record<string, unknown> = {}
  transformSubmitData(fields).forEach(({ element, field_sign, value, listData }, index) => {
    const listKey = listKeys[field_sign]
    if (listKey) detail[listKey] = listData?.rowData ?? value
    else if (element !== 'Caption' && field_sign) values[fields[index]?.field_sign_as || field_sign] = value
  })
  return { ...values, ca_id, id, expedite_status, detail, flow }
}

/** Brings the rows back under the signs of their fields, where a form looks for them. */
export function fromDetail(
  { main, detail }: DetailRecord['data'],
  listKeys: ListKeys = {},
): RecordView['data'] {
  const rows = Object.fromEntries(
    Object.entries(listKeys).map(([sign, listKey = '']) => [sign, detail?.[listKey]]),
  )
  return { ...rows, main: { ...main, ...rows } }
}
