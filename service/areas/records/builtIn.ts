// Applications with requests of their own. Their values come and go under their `field_sign`, and rows in `detail`.
import type { DetailRecord, ListKeys, RecordView } from '@/server/types'
import { caller, object, ownId, signedInUser, text, type Call, type Success } from '../../call.ts'
import type { ServedForm } from '../applications/forms/fields.ts'
import { deleteRecords, listRecords, saveRecord, viewRecord } from './recordActions.ts'
import { findStep } from './runFlow.ts'
import {
  applicationNamed,
  applicationOf,
  applicationOfRecord,
  listConfig,
  recordView,
} from './savedRecords.ts'

/** The fields of a save as the common request carries them. One that is missing stays so. */
function tableFieldsOf(call: Call, { table_field }: ServedForm, listKeys: ListKeys) {
  const detail = object(call, 'detail').fields
  return table_field.flatMap(({ id, element, field_sign }) => {
    const listKey = listKeys[field_sign]
    const value = listKey ? detail[listKey] : call.fields[field_sign]
    const isHeld = element !== 'Caption' && field_sign !== ''
    if (isHeld && value === undefined) return []
    return [{ id, element, field_sign, value, listData: { rowData: value } }]
  })
}

function detailRecord({ data, config, flow, log }: RecordView, listKeys: ListKeys): DetailRecord {
  const rowsOf = (sign: string) => data[sign] ?? data.main[sign]
  const detail = Object.fromEntries(Object.entries(listKeys).map(([sign, key = '']) => [key, rowsOf(sign)]))
  const { expedite_status, table_js } = config
  return { data: { main: data.main, detail }, config: { expedite_status, table_js }, flow, log }
}

/** Some requests name neither the caller nor the application, which their token and their path tell. */
export function asCallTo(name: string, call: Call): Call {
  const { id: uid } = signedInUser(call)
  const { ca_id } = applicationNamed(call, name)
  return { ...call, fields: { ...call.fields, uid, ca_id } }
}

/** What such an application answers, under paths of its own. */
export function builtInRecords(listKeys: ListKeys = {}) {
  function save(call: Call): Success {
    const table_field = tableFieldsOf(call, applicationOf(call).form, listKeys)
    return saveRecord({ ...call, fields: { ...call.fields, table_field } })
  }

  /** The phones know by themselves which fields it is searched by. */
  function list(call: Call): Success {
    caller(call)
    return listRecords(call, (application) => ({ ...listConfig(application), field: undefined }))
  }

  function viewOfStep(call: Call): RecordView {
    const { world, record } = findStep(call)
    return recordView(world, applicationOfRecord(world, record), record)
  }

  /** Within an approval, a record is known by its step. */
  function view(call: Call): { data: DetailRecord } {
    const isStep = call.fields.run_flow_step_id !== undefined
    if (!isStep) ownId(call)
    return { data: detailRecord(isStep ? viewOfStep(call) : viewRecord(call), listKeys) }
  }

  /** `field` names the ids, with commas in between. */
  function remove(call: Call, field: 'id' | 'ids'): Success {
    ownId(call)
    return deleteRecords(call, text(call, field).split(','))
  }

  return { save, list, view, remove }
}
