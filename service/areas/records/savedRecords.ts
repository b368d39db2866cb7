// An application's records: how a save is taken apart, and how a record is put together again for a phone.
import type {
  AppType,
  FormDefinition,
  FormEditLog,
  FormField,
  FormFile,
  ListRow,
  ListSearch,
  RecordListConfig,
  RecordListEntry,
  RecordView,
} from '@/server/types'
import { dateText } from '../../../src/lib/time.ts'
import { object, oneOf, objects, Refusal, signedInUser, text, texts, type Call } from '../../call.ts'
import { dateTimeText, nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import type { ServedForm } from '../applications/forms/fields.ts'
import { applicationCalled, hasRight, type Application } from '../applications/world.ts'
import { flowNodesOf, writtenSums } from './flowViews.ts'
import type { SavedRecord } from './world.ts'

export type FormApplication = Application & { form: ServedForm }

function withForm(application: Application | undefined): FormApplication {
  if (!application?.form) throw new Refusal('应用不存在')
  return { ...application, form: application.form }
}

/** The application of the caller's company that a field names by `ca_id` or by `app_id`. */
export function findApplication(
  call: Call,
  field = 'ca_id',
  key: 'ca_id' | 'app_id' = 'ca_id',
): FormApplication {
  const { currentCompanyId } = signedInUser(call)
  const id = text(call, field)
  return withForm(
    call.world.applications.find((held) => held[key] === id && held.companyId === currentCompanyId),
  )
}

/** The same, for somebody who must have the right to it. */
export function applicationOf(call: Call, field?: string, key?: 'ca_id' | 'app_id'): FormApplication {
  const application = findApplication(call, field, key)
  if (!hasRight(call.world, signedInUser(call).id, application)) throw new Refusal('您没有该应用的权限')
  return application
}

/** For requests whose path tells the application: it goes by its name in the caller's company. */
export function applicationNamed(call: Call, name: string): FormApplication {
  const application = applicationCalled(call.world, signedInUser(call).currentCompanyId, name)
  return applicationOf({ ...call, fields: { ca_id: application?.ca_id ?? '' } })
}

export function applicationOfRecord(world: World, { ca_id }: SavedRecord): FormApplication {
  return withForm(world.applications.find((held) => held.ca_id === ca_id))
}

/** The record that a link names, for somebody without an account. */
export function linkedRecord(call: Call): { application: FormApplication; record: SavedRecord } {
  const [id, ca_id] = [text(call, 'id'), text(call, 'ca_id')]
  const record = call.world.records.find((held) => held.id === id && held.ca_id === ca_id)
  const application = record && applicationOfRecord(call.world, record)
  if (!record || !application?.form.isForOutsiders) throw new Refusal('链接已失效')
  return { application, record }
}

/** What the phones get of a form. */
export function definitionOf(form: ServedForm): FormDefinition & { app_type: AppType } {
  const { app_type, table_field, condition_field, table_js } = form
  return { app_type, table_field, condition_field, table_js }
}

export const recordsOf = (world: World, { ca_id }: Application) =>
  world.records.filter((held) => held.ca_id === ca_id)

export function recordOf(call: Call, application: Application, field = 'id'): SavedRecord {
  const record = recordsOf(call.world, application).find(({ id }) => id === text(call, field))
  if (!record) throw new Refusal('数据不存在')
  return record
}

export function isTaken(others: SavedRecord[], field_sign: string, value: unknown): boolean {
  return value !== '' && others.some(({ main }) => main[field_sign] === value)
}

/** Some values stand once only, such as a contract's number. */
export function expectUnique(
  { form: { table_field } }: FormApplication,
  { main }: Pick<SavedRecord, 'main'>,
  others: SavedRecord[],
): void {
  for (const { field_sign, title, ...field } of table_field) {
    const value = main[field_sign]
    const isUnique = field.element === 'Textbox' && field.isVerify
    if (isUnique && isTaken(others, field_sign, value)) throw new Refusal(`${title}${String(value)}已存在`)
  }
}

function expectPeriod({ period = ['', ''], table_field }: ServedForm, { main }: Pick<SavedRecord, 'main'>) {
  const [first, last] = period.map((sign) => main[sign])
  const [from, to] = period.map((sign) => table_field.find(({ field_sign }) => field_sign === sign)?.title)
  const areGiven = typeof first === 'string' && typeof last === 'string' && last !== ''
  if (areGiven && last < first) throw new Refusal(`${to}不能早于${from}`)
}

function takeRows(entry: Call, held: ListRow[] = []): ListRow[] {
  return objects(object(entry, 'listData'), 'rowData').map(({ fields: row }) => {
    if ('up' in row || 'action' in row || typeof row.pk_id !== 'string') throw new Refusal('明细格式不正确')
    const id = row.id ? held.find((known) => known.id === row.id)?.id : nextId(entry.world)
    if (!id) throw new Refusal('明细不存在')
    return { ...row, id, pk_id: id }
  })
}

function takeValue(entry: Call, field: FormField): unknown {
  if (field.type === 'multiple') return text(entry, 'value')
  if (field.element !== 'File') return entry.fields.value
  const ids = texts(entry, 'value')
  if (!ids.every((id) => entry.world.files.some((file) => file.id === id))) throw new Refusal('附件不存在')
  return ids
}

/** The values and rows of a save's `table_field`, which must name every field. */
export function takeFields(
  call: Call,
  application: FormApplication,
  edited?: SavedRecord,
): Pick<SavedRecord, 'main' | 'tables'> {
  const entries = objects(call, 'table_field')
  const others = recordsOf(call.world, application).filter((record) => record !== edited)
  const taken: Pick<SavedRecord, 'main' | 'tables'> = { main: {}, tables: {} }
  for (const field of application.form.table_field) {
    const { field_sign, title } = field
    const entry = entries.find(({ fields }) => fields.id === field.id && fields.field_sign === field_sign)
    if (!entry) throw new Refusal(`缺少字段${title}`)
    oneOf(entry, 'element', [field.element])
    if (field.element === 'List') taken.tables[field_sign] = takeRows(entry, edited?.tables[field_sign])
    else taken.main[field_sign] = takeValue(entry, field)
  }
  expectUnique(application, taken, others)
  expectPeriod(application.form, taken)
  return taken
}

/** The values and rows after an approver's `table_field`, which holds whole fields, and only those open to them. */
export function takeEdits(
  call: Call,
  open: FormField[],
  record: SavedRecord,
): Pick<SavedRecord, 'main' | 'tables'> {
  const { main, tables } = structuredClone(record)
  for (const entry of objects(call, 'table_field')) {
    const field = open.find(({ id }) => id === entry.fields.id)
    if (!field) throw new Refusal(`您不能修改${text(entry, 'title')}`)
    const { field_sign, element } = field
    let { value } = entry.fields
    if (element === 'File') value = objects(entry, 'value').map(({ fields }) => fields.id)
    if (field.type === 'multiple') value = texts(entry, 'value').join(',')
    if (element === 'List') tables[field_sign] = takeRows(entry, tables[field_sign])
    else main[field_sign] = takeValue({ ...entry, fields: { value } }, field)
  }
  const application = applicationOfRecord(call.world, record)
  const others = recordsOf(call.world, application).filter((held) => held !== record)
  expectUnique(application, { main }, others)
  return { main, tables }
}

export function addEditLog(
  world: World,
  record: Pick<SavedRecord, 'editLogs'>,
  entry: Omit<FormEditLog, 'create_time'>,
): void {
  record.editLogs.unshift({ ...entry, create_time: dateTimeText(world.now()) })
}

/** Puts a record into the recycle bin of whoever deletes it. */
export function discard(world: World, record: SavedRecord, userId = record.userId): void {
  addEditLog(world, record, { type: 'del', username: usernameOf(world, userId) })
  world.records = world.records.filter((held) => held !== record)
  world.recycled.unshift({ id: nextId(world), record, userId, time: world.now() })
}

export function filesWith(world: World, ids: unknown): FormFile[] {
  const files = [ids].flat().flatMap((wanted) => world.files.find(({ id }) => id === wanted) ?? [])
  return files.map(({ id, url, title, type }) => ({ id, url, title, type }))
}

function valuesOf(world: World, { form }: FormApplication, { main }: SavedRecord): Record<string, unknown> {
  const fileFields = form.table_field.filter(({ element }) => element === 'File')
  return {
    ...main,
    ...Object.fromEntries(
      fileFields.map(({ field_sign }) => [field_sign, filesWith(world, main[field_sign])]),
    ),
  }
}

export function recordView(world: World, application: FormApplication, record: SavedRecord): RecordView {
  const { form, ca_id, companyId: company_id, app_name } = application
  return {
    data: {
      ...record.tables,
      main: {
        origin_dept: record.userId,
        ...valuesOf(world, application, record),
        id: record.id,
        ca_id,
        company_id,
      },
    },
    config: {
      ...definitionOf(form),
      code: ['appr_state'],
      expedite_status: record.isUrgent ? '1' : '0',
      application: { app_name },
      app_table: { table_name: app_name },
    },
    flow: flowNodesOf(world, form, record),
    log: record.log,
    reply: record.reply,
  }
}

export function listConfig({ form: { head, searchedBy, table_field } }: FormApplication): RecordListConfig {
  const field = Object.fromEntries(table_field.map((held) => [held.field_sign, held]))
  return { head, search: searchedBy.map((field_id) => ({ field_id })), field }
}

function meets(value: unknown, { field_type, field_value }: ListSearch[string]): boolean {
  const held = typeof value === 'string' || typeof value === 'number' ? String(value) : ''
  if (typeof field_value === 'string') return held.includes(field_value)
  if (field_type === 'Choice') return held.split(',').some((label) => field_value.includes(label))
  const [lower, upper] = field_value
  const read = (bound: string) => (field_type === 'Money' ? Number(bound) : bound)
  return held !== '' && (!lower || read(held) >= read(lower)) && (!upper || read(held) <= read(upper))
}

/** The records that meet the call's `search`, the newest first. */
export function searchRecords(call: Call, application: FormApplication): RecordListEntry[] {
  const search = call.fields.search === undefined ? {} : object(call, 'search').fields
  const criteria = Object.entries(search as ListSearch)
  if (criteria.some(([sign]) => !application.form.searchedBy.includes(sign)))
    throw new Refusal('参数 search 不正确')
  return recordsOf(call.world, application)
    .filter(({ main }) => criteria.every(([sign, criterion]) => meets(main[sign], criterion)))
    .map((record) => ({
      ...valuesOf(call.world, application, record),
      ...writtenSums(application.form, record),
      id: record.id,
      ca_id: record.ca_id,
      status: record.status,
      create_time: dateText(record.createdAt),
      reply: record.reply ?? {},
    }))
}
