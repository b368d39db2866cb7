// Payments that the projects have received. They are records with a flow, under requests of their own.
import type { AmountGroup, IncomeView, InvoiceValues, ListedIncome } from '@/server/types'
import { incomeFields } from '../../../src/features/invoices/income/incomeFields.ts'
import { DAY, getLocalTime, SECOND } from '../../../src/lib/time.ts'
import { oneOf, paged, signedInUser, text, texts, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { approvers, lines, type ServedForm } from '../applications/forms/fields.ts'
import { textOf } from '../projects/books.ts'
import { asCallTo, builtInRecords } from '../records/builtIn.ts'
import { saveRecord } from '../records/recordActions.ts'
import { STATUS } from '../records/runFlow.ts'
import { applicationNamed, recordsOf } from '../records/savedRecords.ts'
import type { SavedRecord } from '../records/world.ts'
import { groupsOf, isNamed, isWithin, monthOf } from './groups.ts'
import { lookAt } from './readPicture.ts'

export const INCOME = '项目收入'
const OWN_ACCOUNT = {
  shoukuangfang: '青岭建设集团有限公司',
  shoukuangkaihuhang: '中国建设银行杭州余杭支行',
  shoukuangzhanghao: '33050161724700000418',
}
const PAYERS = ['杭州余杭城建集团', '余杭区教育局', '望湖置业有限公司']

export const incomeForm: ServedForm = {
  app_type: 2,
  condition_field: ['laikuanjine', 'origin_dept'],
  table_field: [...incomeFields],
  isShownByPart: true,
  head: {
    field_main_title: '#fukuangfang#',
    ...lines({ laikuanjine: '来款金额', project_name: '项目名称' }),
  },
  searchedBy: [],
  flow: [approvers('income_check', '财务确认', { act_type: 'or', jobs: ['财务经理'] })],
}

interface Income {
  payer: string
  amount: string
  day: string
  by: { id: string; username: string }
}

export function incomeValues({ payer, amount, day, by }: Income): InvoiceValues {
  return {
    dengjirenid: by.id,
    dengjiren: by.username,
    dengjiriqi: day,
    gongchengkuanleixing: '工程进度款',
    laikuanriqi: day,
    laikuanjine: amount,
    ...OWN_ACCOUNT,
    fukuangfang: payer,
    fukuangkaihuhang: '中国工商银行杭州余杭支行',
    fukuangzhanghao: '1202083409900012345',
    huizhidanhao: day.replaceAll('-', ''),
    yewuleixing: '转账',
    zhaiyao: '工程款',
    beizhu: '',
  }
}

function readReceipt(world: World, url: string): InvoiceValues {
  const { draw } = lookAt(world, url)
  const { dengjirenid, dengjiren, dengjiriqi, gongchengkuanleixing, beizhu, ...read } = incomeValues({
    payer: PAYERS[draw(0, PAYERS.length)] ?? '',
    amount: ((draw(1, 90_000_000) + 100_000) / 100).toFixed(2),
    day: getLocalTime((world.now() - draw(2, 30) * DAY) / SECOND),
    by: { id: '', username: '' },
  })
  return { ...read, huizhidanhao: String(draw(3, 100_000_000)).padStart(8, '0') }
}

/** By `group_type`: how the group of an income is called. */
const TITLES = {
  1: ({ main }: SavedRecord) => monthOf(textOf(main.laikuanriqi)),
  2: ({ main }: SavedRecord) => textOf(main.gongchengkuanleixing),
  3: ({ main }: SavedRecord) => textOf(main.fukuangfang),
}

const titleOf = (call: Call) => TITLES[oneOf(call, 'group_type', [1, 2, 3])]

function searched(call: Call, days: string): SavedRecord[] {
  const isTyped = call.fields.gongchengkuanleixing !== undefined
  const types = isTyped ? texts(call, 'gongchengkuanleixing') : undefined
  return recordsOf(call.world, applicationNamed(call, INCOME)).filter(
    ({ status, main }) =>
      status !== STATUS.voided &&
      isNamed(call, 'project_name', main.project_name) &&
      isNamed(call, 'fukuangfang', main.fukuangfang) &&
      isWithin(call, days, textOf(main.laikuanriqi)) &&
      (!types || types.includes(textOf(main.gongchengkuanleixing))),
  )
}

const incomes = builtInRecords()

export const incomeAnswers: Answers = {
  'GET /application/lk/group_list'(call) {
    const nameOf = titleOf(call)
    const rows = searched(call, 'laikuanriqi').map((record) => ({
      title: nameOf(record),
      amount: textOf(record.main.laikuanjine),
    }))
    return { data: groupsOf(rows) satisfies AmountGroup[] }
  },

  'GET /application/lk/lists'(call) {
    const nameOf = titleOf(call)
    const title = text(call, 'title')
    const rows = searched(call, 'kaipiaoriqi')
      .filter((record) => nameOf(record) === title)
      .map(({ id, ca_id, createdAt, main }): ListedIncome => ({
        id,
        ca_id,
        fukuangfang: textOf(main.fukuangfang),
        laikuanriqi: Date.parse(`${textOf(main.laikuanriqi)}T00:00`) / SECOND,
        create_time: Math.floor(createdAt / SECOND),
        laikuanjine: textOf(main.laikuanjine),
      }))
    return { data: paged(call, rows) }
  },

  'GET /application/lk/detail'(call) {
    const { data, flow, log } = incomes.view(asCallTo(INCOME, call)).data
    return { data: { data: data.main, flow, log } satisfies IncomeView }
  },

  'POST /application/lk/ocr'(call) {
    signedInUser(call)
    return { data: readReceipt(call.world, text(call, 'image_url')) }
  },

  // What is left out has been emptied.
  'POST /application/lk/store'(call) {
    const { world, fields } = call
    const { ca_id, form } = applicationNamed(call, INCOME)
    const id = text(call, 'id') || undefined
    oneOf(call, 'ca_id', [ca_id])
    const table_field = form.table_field.map((field) => ({ ...field, value: fields[field.id] ?? '' }))
    const success = saveRecord({ ...call, fields: { ...fields, id, expedite_status: 0, table_field } })
    const saved = id ? world.records.find((record) => record.id === id) : world.records[0]
    if (saved) saved.main.image_url = text(call, 'image_url')
    return success
  },

  'POST /application/lk/del': (call) => incomes.remove(asCallTo(INCOME, call), 'id'),
}
