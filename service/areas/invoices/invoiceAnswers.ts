import type { InvoiceGroups, InvoiceKind, InvoiceRecord, ListedInvoices } from '@/server/types'
import { dayOfWords } from '../../../src/features/invoices/invoice/days.ts'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { addsUp } from '../../../src/features/invoices/invoice/taxSplit.ts'
import { getLocalTime, SECOND } from '../../../src/lib/time.ts'
import { oneOf, paged, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import { applicationNamed } from '../records/savedRecords.ts'
import { groupsOf, isNamed, isWithin, monthOf } from './groups.ts'
import { invoicesOf, KINDS, newInvoice, pooledAs, pooledValues, type Invoice } from './invoices.ts'
import { readInvoice } from './readPicture.ts'

const PAGE_SIZE = 15

/** By `group_type`: the field that names a group, which comes as its title, and how an invoice's group is called. */
const GROUPINGS = {
  1: { field: 'seller', titleOf: ({ main }: Invoice['record']) => String(main.xiaoshoufangmc) },
  2: { field: 'kaipiaoriqi', titleOf: ({ main }: Invoice['record']) => monthOf(String(main.kaipiaoriqi)) },
  3: {
    field: 'create_time',
    titleOf: ({ createdAt }: Invoice['record']) => getLocalTime(createdAt / SECOND),
  },
}

const groupingOf = (call: Call) => GROUPINGS[oneOf(call, 'group_type', [1, 2, 3])]

export const applicationFor = (call: Call, kind: InvoiceKind) =>
  applicationNamed(call, INVOICE_KINDS[kind].titleText)

function ownInvoices(call: Call): Invoice['record'][] {
  const { ca_id, companyId } = applicationFor(call, oneOf(call, 'type', KINDS))
  const held = invoicesOf(call.world, companyId).filter(({ record }) => record.ca_id === ca_id)
  return held.map(({ record }) => record).sort((a, b) => b.createdAt - a.createdAt)
}

function ownInvoice(call: Call, id: string): Invoice['record'] {
  const invoice = ownInvoices(call).find((held) => held.id === id)
  if (!invoice) throw new Refusal('发票不存在')
  return invoice
}

function searched(call: Call): Invoice['record'][] {
  const { contract } = INVOICE_KINDS[oneOf(call, 'type', KINDS)]
  return ownInvoices(call).filter(
    ({ main, createdAt }) =>
      isNamed(call, 'project_name', main.xiangmumc) &&
      isNamed(call, 'hetong', contract && main[contract.id]) &&
      isNamed(call, 'seller', main.xiaoshoufangmc) &&
      isWithin(call, 'kaipiaoriqi', String(main.kaipiaoriqi)) &&
      isWithin(call, 'create_time', getLocalTime(createdAt / SECOND)),
  )
}

/** No invoice is booked twice, not even as another kind. */
export function expectNewNumber(
  { world }: Call,
  companyId: string,
  number: string,
  edited?: Invoice['record'],
): void {
  const others = invoicesOf(world, companyId).filter(({ record }) => record !== edited)
  if (others.some(({ record }) => record.main.fapaiohaoma === number))
    throw new Refusal(`发票号码${number}已存在`)
}

const save = (kind: InvoiceKind) => (call: Call) => {
  const { fields, world } = call
  const { ca_id, form, companyId } = applicationFor(call, kind)
  oneOf(call, 'ca_id', [ca_id])
  const edited =
    fields.id === undefined ? undefined : ownInvoice({ ...call, fields: { type: kind } }, text(call, 'id'))
  // What is left out has been emptied.
  const main: Invoice['record']['main'] = Object.fromEntries(
    form.table_field.map(({ id }) => [id, fields[id] === undefined ? '' : text(call, id)]),
  )
  const missing = form.table_field.find(({ id, isRequired }) => isRequired === 1 && main[id] === '')
  if (missing) throw new Refusal(`${missing.title}不能为空`)
  if (!addsUp(text(call, 'jine'), text(call, 'shuiqianjine'), text(call, 'shuie')))
    throw new Refusal('发票金额与不含税金额、税额不符')
  expectNewNumber(call, companyId, text(call, 'fapaiohaoma'), edited)

  main.kaipiaoriqi = dayOfWords(text(call, 'kaipiaoriqi'))
  main.file_url = fields.url === undefined ? edited?.main.file_url : text(call, 'url')
  if (edited) {
    edited.main = main
    for (const entry of pooledAs(world, [edited]))
      Object.assign(entry.main, pooledValues(main), { project_name: main.xiangmumc })
  } else world.records.unshift(newInvoice(world, { ca_id, userId: signedInUser(call).id }, main))
  return { msg: '保存成功' }
}

export const invoiceAnswers: Answers = {
  'GET /application/ticket/group_list'(call) {
    const { titleOf } = groupingOf(call)
    const rows = searched(call).map((record) => ({
      title: titleOf(record),
      amount: String(record.main.jine),
    }))
    const { list } = paged(call, groupsOf(rows), PAGE_SIZE)
    return { data: { list, page_size: PAGE_SIZE } satisfies InvoiceGroups }
  },

  'GET /application/ticket/ticket_list'(call) {
    const { field, titleOf } = groupingOf(call)
    const title = text(call, 'title')
    oneOf(call, field, [title])
    const rows = searched({ ...call, fields: { ...call.fields, [field]: undefined } })
      .filter((record) => titleOf(record) === title)
      .map(({ id, createdAt, main }) => ({
        id,
        xiaoshoufangmc: String(main.xiaoshoufangmc),
        kaipiaoriqi: Date.parse(`${String(main.kaipiaoriqi)}T00:00`) / SECOND,
        create_time: Math.floor(createdAt / SECOND),
        jine: String(main.jine),
      }))
    return { data: paged(call, rows) satisfies ListedInvoices }
  },

  'GET /application/ticket/detail'(call) {
    const { id, main } = ownInvoice(call, text(call, 'id'))
    return { data: { ...main, id } satisfies InvoiceRecord }
  },

  'POST /application/ticket/ocr'(call) {
    signedInUser(call)
    return { data: readInvoice(call.world, text(call, 'url')) }
  },

  'POST /application/ticket/store': save('cl'),
  'POST /application/ticket/store_lw': save('lw'),
  'POST /application/ticket/store_fb': save('fb'),
  'POST /application/ticket/store_other': save('qt'),

  'POST /application/ticket/del'(call) {
    const removed = text(call, 'id')
      .split(',')
      .map((id) => ownInvoice(call, id))
    call.world.records = call.world.records.filter((held) => !removed.includes(held as Invoice['record']))
    // They can be booked anew.
    for (const { main } of pooledAs(call.world, removed))
      Object.assign(main, { classify_type: '', classify_ca_id: '', classify_id: '', project_name: '' })
    return { msg: '删除成功' }
  },
}
