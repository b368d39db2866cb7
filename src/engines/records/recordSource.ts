// Where an application's records come from and go to. Most applications are defined by the server; a built-in one
// brings its fields itself, and has requests of its own.
import { transformSubmitData, type Form, type FormContent, type FormOptions } from '@/engines/forms'
import { companyApplicationApi, recordRequests } from '@/server'
import type {
  ApplicationDefinition,
  ApplicationSubmitBody,
  Arrival,
  Caller,
  DetailRecord,
  EitherKey,
  FormDefinition,
  FormField,
  ListFields,
  ListKeys,
  RecordKey,
  RecordList,
  RecordListQuery,
  RecordSave,
  RecordView,
} from '@/server'
import { inBackground } from '@/shell'
import { applicationSubmitBody, fromDetail } from './submitBody'

/** A checked record. One that is new has no `id`. */
export type RecordToSave = FormContent<Omit<RecordSave, 'table_field'>>

export interface FetchedRecord extends Pick<RecordView, 'data' | 'flow' | 'log' | 'reply'> {
  config: FormDefinition & Partial<RecordView['config']>
}

/** An application's own rules for its form and its save. */
export interface RecordRules extends FormOptions {
  /** Asked last, when the record is ready to be sent. Gives false after telling the user why it cannot be sent. */
  mayBeSent?: () => Promise<boolean>
}

export interface RecordSource {
  /** Built-in: the flow depends on the project picked in the form, and on the department of the user who edits a record. */
  isBuiltIn?: boolean
  /** Runs in the page's setup, before there is a form. */
  useRules?: (getForm: () => Form) => RecordRules
  /** A modified record is sent with its flow even if that is unchanged. */
  sendsEveryFlow?: boolean
  fetchDefinition: (query: Caller & { ca_id: string }) => Promise<ApplicationDefinition>
  /** Gives nothing where a part of the page loads the record itself. */
  fetchRecord: (key: RecordKey & Caller) => Promise<FetchedRecord | undefined>
  save: (record: RecordToSave, arrival: Arrival) => Promise<unknown>
}

export interface ListRequests {
  fetchList: (query: RecordListQuery) => Promise<{ data: RecordList }>
  remove: (ids: string[], owner: Pick<RecordKey, 'uid' | 'ca_id'>) => Promise<unknown>
  /** The message when the user deletes with nothing ticked, in place of the usual one. */
  missingText?: string
}

async function fetchDefinition(query: Caller & { ca_id: string }): Promise<ApplicationDefinition> {
  return (await companyApplicationApi.api_companyApplication_getApp(query)).data
}

/** The records of an application that the server defines. */
export const definedRecords: RecordSource & ListRequests = {
  fetchDefinition,
  fetchRecord: async ({ uid, ca_id, id }) => (await recordRequests.fetchRecord({ uid, ca_id, id })).data,
  save({ fields, ...record }, arrival) {
    const table_field = transformSubmitData(fields)
    return companyApplicationApi.api_companyApplication_save({ ...record, table_field }, arrival)
  },
  fetchList: companyApplicationApi.api_companyApplication_list,
  remove: (id, owner) => companyApplicationApi.api_companyApplication_delete({ ...owner, id }),
}

interface BuiltInApplication extends ListRequests {
  fields: readonly FormField[]
  listKeys?: ListKeys
  useRules?: RecordSource['useRules']
  /** The approval page asks for a record by the step of its flow, every other page by the record's `id`. */
  fetchRecord: (key: EitherKey) => Promise<{ data: DetailRecord }>
  save: (body: ApplicationSubmitBody, arrival: Arrival, record: RecordToSave) => Promise<unknown>
  /** The fields by which the list is searched: those `served` with the list, or the application's own. */
  listFields: (served?: ListFields) => ListFields
}

/** The records of an application that has its fields and requests in this app. */
export function builtInRecords({
  fields,
  listKeys,
  useRules,
  fetchRecord,
  save,
  fetchList,
  listFields,
  remove,
}: BuiltInApplication) {
  const table_field = [...fields]
  const amounts = fields
    .filter(({ element, isAmount }) => element === 'Money' || isAmount)
    .map(({ field_sign }) => field_sign)
  async function fetchView(key: EitherKey): Promise<FetchedRecord> {
    const { data, config, ...record } = (await fetchRecord(key)).data
    return { ...record, data: fromDetail(data, listKeys), config: { ...config, table_field } }
  }
  return {
    isBuiltIn: true,
    useRules,
    fetchDefinition: async (query) => ({ ...(await fetchDefinition(query)), table_field, table_js: '' }),
    async fetchRecord({ company_id, uid, ca_id, id }) {
      const [{ app_type, condition_field, application }, record] = await Promise.all([
        fetchDefinition({ company_id, uid, ca_id }),
        fetchView({ uid, ca_id, id }),
      ])
      return { ...record, config: { ...record.config, app_type, condition_field, application } }
    },
    save: (record, arrival) => save(applicationSubmitBody(record, listKeys), arrival, record),
    async fetchList(query) {
      const { config, ...list } = (await fetchList(query)).data
      return { data: { ...list, config: config && { ...config, amounts, field: listFields(config.field) } } }
    },
    remove,
    missingText: '请选择需要删除的数据！',
    /** For the approval page. If the record cannot be fetched, that page says so itself. */
    fetchStep: (run_flow_step_id: string) => inBackground(() => fetchView({ run_flow_step_id })),
  } satisfies RecordSource & ListRequests & Record<string, unknown>
}
