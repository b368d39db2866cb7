// The pools of photographed invoices: everybody's own, and that of the company's projects.
import type { InvoiceKind, PoolEntry, PoolGroup, PoolPage, PoolType } from '@/server/types'
import { dayOfWords } from '../../../src/features/invoices/invoice/days.ts'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { addsUp } from '../../../src/features/invoices/invoice/taxSplit.ts'
import { poolFields } from '../../../src/features/invoices/pools/poolFields.ts'
import { oneOf, paged, Refusal, signedInUser, text, texts, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { lines, type ServedForm } from '../applications/forms/fields.ts'
import { applicationCalled } from '../applications/world.ts'
import { applicationOf, discard } from '../records/savedRecords.ts'
import type { SavedRecord } from '../records/world.ts'
import { groupsOf, monthOf } from './groups.ts'
import { applicationFor, expectNewNumber } from './invoiceAnswers.ts'
import { KINDS, newInvoice, pooledValues } from './invoices.ts'
import { readInvoice } from './readPicture.ts'

export const POOLS: Record<PoolType, string> = { '1': '个人发票池', '2': '项目发票池' }
const TYPES = Object.keys(POOLS) as PoolType[]

/** What only the service knows of an invoice beside what the phones get. */
interface Filed {
  sha1: string
  /** How far its refund has come. */
  status: string
  group: string
  project_name: string
}

interface PoolRecord extends SavedRecord {
  main: Omit<PoolEntry, 'id'> & Filed & Record<string, unknown>
}

/** For the edit log, and for the recycle bin. */
export const poolForm: ServedForm = {
  app_type: 1,
  table_field: [...poolFields],
  head: { field_main_title: '#seller#', ...lines({ total: '发票金额', number: '发票号码' }) },
  searchedBy: [],
  flow: [],
}

/** All that the caller may see of a pool. */
function poolOf(call: Call, type: PoolType): PoolRecord[] {
  const { id: userId, currentCompanyId } = signedInUser(call)
  const pool = applicationCalled(call.world, currentCompanyId, POOLS[type])
  const held = call.world.records.filter(({ ca_id }) => ca_id === pool?.ca_id) as PoolRecord[]
  return held.filter((record) => type === '2' || record.userId === userId)
}

function ownRecord(call: Call, id = text(call, 'id')): PoolRecord {
  const record = TYPES.flatMap((type) => poolOf(call, type)).find((held) => held.id === id)
  if (!record) throw new Refusal('发票不存在')
  return record
}

function searched(call: Call): PoolRecord[] {
  const { fields } = call
  const keyword = text(call, 'keyword')
  const isWanted = ({ main }: PoolRecord) =>
    (fields.status === undefined || fields.status === '-1' || main.status === fields.status) &&
    (fields.is_classify === undefined || (main.classify_type !== '') === (fields.is_classify === '1')) &&
    [main.number, main.code, main.total, main.buyer].some((value) => value.includes(keyword))
  return poolOf(call, oneOf(call, 'pool_type', TYPES)).filter(isWanted)
}

/** The name of an invoice's group. */
function grouping(call: Call): ({ main }: PoolRecord) => string {
  const isProjects = oneOf(call, 'pool_type', TYPES) === '2'
  const isByKind = oneOf(call, 'group_type', [-1, 1, 2]) === 1
  if (isProjects) return ({ main }) => (isByKind ? main.classify_type : main.project_name)
  return ({ main }) => (isByKind ? main.group : monthOf(main.ticket_date_format))
}

const entryOf = ({ id, main: { sha1, status, group, project_name, ...entry } }: PoolRecord): PoolEntry => ({
  ...entry,
  id,
})

function pageOf(call: Call, records: PoolRecord[]): PoolPage {
  const { list, page, last_page } = paged(call, records.map(entryOf))
  return { list, total: records.length, page, last_page }
}

interface Photographed {
  ca_id: string
  userId: string
  group?: string
}

/** What is read in a picture, as a new record of a pool. */
export function filePicture(
  world: World,
  { ca_id, userId, group = '未分组' }: Photographed,
  url: string,
): PoolRecord {
  const found = readInvoice(world, url)
  return newInvoice<PoolRecord['main']>(
    world,
    { ca_id, userId },
    {
      ...pooledValues(found),
      ticket_url: url,
      classify_type: '',
      classify_ca_id: '',
      classify_id: '',
      sha1: found.sha1,
      status: '1',
      group,
      project_name: '',
    },
  )
}

/** Books an invoice of the projects' pool as one of this kind. */
export function classify(
  world: World,
  { main, userId }: PoolRecord,
  kind: InvoiceKind,
  booked: {
    ca_id: string
    project: { sn: string; title: string }
    contract: { name: string; number: string }
  },
  by: { id: string; username: string },
): void {
  const { ca_id, project, contract } = booked
  const field = INVOICE_KINDS[kind].contract?.id
  const invoice = newInvoice(
    world,
    { ca_id, userId },
    {
      project_sn: project.sn,
      xiangmumc: project.title,
      fzr: by.username,
      fzrid: by.id,
      ...(field && { [field]: contract.name, [`${field}id`]: contract.number }),
      fapaiohaoma: main.number,
      kaipiaoriqi: dayOfWords(main.ticket_date_format),
      jine: main.total,
      fapiaodaima: main.code,
      shuilv: main.shuilv,
      shuiqianjine: main.pretax_amount,
      shuie: main.tax,
      goumaifangmc: main.buyer,
      goumaifangshuihao: main.buyer_tax_id,
      xiaoshoufangmc: main.seller,
      xiaoshoufangshuihao: main.seller_tax_id,
      file_url: main.ticket_url,
    },
  )
  world.records.unshift(invoice)
  Object.assign(main, {
    classify_type: kind,
    classify_ca_id: ca_id,
    classify_id: invoice.id,
    project_name: project.title,
  })
}

export const poolAnswers: Answers = {
  'GET /application/ticket/pool_group'(call) {
    const records = searched(call)
    const nameOf = grouping(call)
    const isOneByOne = call.fields.is_classify === '0' || oneOf(call, 'group_type', [-1, 1, 2]) === -1
    if (isOneByOne) return { data: pageOf(call, records) }
    const groups = groupsOf(records.map((record) => ({ title: nameOf(record), amount: record.main.total })))
    const data = groups.map(({ title: name, num, total_money: total }) => ({ name, num, total }))
    return { data: data satisfies PoolGroup[] }
  },

  'GET /application/ticket/pool_list'(call) {
    const nameOf = grouping(call)
    const name = text(call, 'name')
    return {
      data: pageOf(
        call,
        searched(call).filter((record) => nameOf(record) === name),
      ),
    }
  },

  // One in the caller's recycle bin can still be looked at.
  'GET /application/ticket/pool_detail'(call) {
    const { id: userId } = signedInUser(call)
    const deleted = call.world.recycled.find(
      (entry) => entry.userId === userId && entry.record.id === text(call, 'id'),
    )
    return { data: entryOf((deleted?.record as PoolRecord | undefined) ?? ownRecord(call)) }
  },

  'POST /application/ticket/pool'(call) {
    const { world } = call
    const addresses = texts(call, 'file_url')
    const type = oneOf(call, 'pool_type', TYPES)
    const { ca_id } = applicationOf(call)
    if (addresses.length === 0) throw new Refusal('请上传发票图片')
    let repeated = 0
    for (const url of addresses) {
      const record = filePicture(world, { ca_id, userId: signedInUser(call).id }, url)
      if (poolOf(call, type).some(({ main }) => main.sha1 === record.main.sha1)) repeated++
      else world.records.unshift(record)
    }
    const added = addresses.length - repeated
    return { msg: [`识别成功${added}张`, ...(repeated ? [`重复${repeated}张，已忽略`] : [])].join(',') }
  },

  'POST /application/ticket/pool_edit'(call) {
    const { main } = ownRecord(call)
    // What counts for the project is the booked invoice, which this would not change.
    if (main.classify_type) throw new Refusal('该发票已归集，请在对应的发票中修改')
    const entries = poolFields.map(({ id }) => [
      id,
      id === 'ticket_date_format' ? text(call, 'ticket_date') : text(call, id),
    ])
    const values = Object.fromEntries(entries) as PoolEntry
    if (Object.values(values).includes('')) throw new Refusal('发票信息不完整')
    if (!addsUp(values.total, values.pretax_amount, values.tax))
      throw new Refusal('发票金额与不含税金额、税额不符')
    Object.assign(main, values)
    return { msg: '修改成功' }
  },

  'POST /application/ticket/pool_classify'(call) {
    const { world } = call
    const user = signedInUser(call)
    const kind = oneOf(call, 'classify_type', KINDS)
    const records = texts(call, 'ids').map((id) => ownRecord(call, id))
    const { ca_id, companyId } = applicationFor(call, kind)
    const project = world.projects.find(
      ({ sn, companyId: owner }) => sn === text(call, 'project_sn') && owner === companyId,
    )
    const contract = { name: text(call, 'ht_name'), number: text(call, 'ht_sn') }
    if (records.length === 0 || !project) throw new Refusal('请选择发票和项目')
    if (INVOICE_KINDS[kind].contract && !contract.number) throw new Refusal('请选择合同')
    const numbers = records.map(({ main }) => main.number)
    for (const [index, { main }] of records.entries()) {
      if (main.classify_type) throw new Refusal(`发票${main.number}已归集`)
      expectNewNumber(call, companyId, main.number)
      // It may have been photographed twice.
      if (numbers.indexOf(main.number) < index) throw new Refusal(`发票${main.number}重复勾选`)
    }
    for (const record of records) classify(world, record, kind, { ca_id, project, contract }, user)
    return { msg: '操作成功' }
  },

  'POST /application/ticket/pool_del'(call) {
    const removed = text(call, 'id')
      .split(',')
      .map((id) => ownRecord(call, id))
    for (const record of removed) discard(call.world, record, signedInUser(call).id)
    return { msg: '删除成功' }
  },
}
