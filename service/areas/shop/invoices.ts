// The invoices that a company gets for what it has paid the service.
import type { InvoiceRequest, ServiceInvoice, ServiceInvoiceTitle, TitleSuggestion } from '@/server/types'
import { isMobileNumber } from '../../../src/lib/rules.ts'
import { administrator, currentMembership, objects, oneOf, Refusal, text, texts } from '../../call.ts'
import type { Answers, Call } from '../../call.ts'
import { dateTimeText, nextId } from '../../world.ts'
import { sitePicture } from '../home/seed.ts'
import { yuan } from './catalogue.ts'
import { dueOf, orderNumber } from './orders.ts'
import type { HeldInvoice } from './world.ts'

const FIELDS = ['title_name', 'tax_number', 'bank_name', 'bank_account', 'address', 'phone'] as const

/** The register of companies, from which titles are suggested. Its ids are its own. */
const REGISTER: TitleSuggestion[] = [
  ['青岭建设工程有限公司', '91330110MA00000011', '中国银行余杭支行', '3301 0400 0000 0011', '0571-88880011'],
  ['青岭建设工程有限公司第一分公司', '91330110MA00000012', '', '', '0571-88880012'],
  ['澄江市政工程有限公司', '91320506MA00000021', '工商银行吴中支行', '1102 0200 0000 0021', '0512-66660021'],
  ['杭州建友混凝土有限公司', '91330110MA2AX41B2C', '', '', ''],
].map(([title_name, tax_number, bank_name, bank_account, phone], index) => ({
  id: String(index + 1),
  title_name,
  tax_number,
  bank_name,
  bank_account,
  address: '浙江省杭州市余杭区云杉路88号',
  phone,
}))

function ownTitle(call: Call, field = 'id') {
  const { companyId } = currentMembership(call)
  const id = text(call, field)
  const title = call.world.invoiceTitles.find((held) => held.id === id && held.companyId === companyId)
  if (!title) throw new Refusal('发票抬头不存在')
  return title
}

function required(call: Call, name: string): string {
  const value = text(call, name).trim()
  if (!value) throw new Refusal('请填写完整的开票信息')
  return value
}

function readRequest(call: Call, order_ids: string[]): InvoiceRequest {
  const own = { order_ids, invoice_id: ownTitle(call, 'invoice_id').id }
  if (oneOf(call, 'type', [1, 2]) === 2) {
    const user_mobile = required(call, 'user_mobile')
    if (!isMobileNumber(user_mobile)) throw new Refusal('手机号码不正确')
    return { ...own, type: 2, user_email: required(call, 'user_email'), user_mobile }
  }
  const user_region = objects(call, 'user_region').map((level) => ({
    name: text(level, 'name'),
    code: text(level, 'code'),
  }))
  if (user_region.length !== 3) throw new Refusal('邮寄地址不正确')
  const [user_name, user_phone] = [required(call, 'user_name'), required(call, 'user_phone')]
  return { ...own, type: 1, user_name, user_phone, user_region, user_address: required(call, 'user_address') }
}

function invoiceRecord(invoice: HeldInvoice): ServiceInvoice {
  const { id, status, cents, title, request, createdAt } = invoice
  const { type, order_ids, invoice_id, ...target } = request
  return {
    id,
    status,
    out_type: type,
    title_name: title.title_name,
    tax_number: title.tax_number,
    money: yuan(cents),
    create_time: dateTimeText(createdAt),
    ...target,
    user_region: 'user_region' in target ? target.user_region.map(({ name }) => name).join('') : undefined,
    courier_number: type === 1 && status === 2 ? 'SF1300000000001' : '',
    invoice_url: status === 2 ? sitePicture(10, '电子发票', `${title.title_name} ￥${yuan(cents)}`) : '',
  }
}

export const invoiceAnswers: Answers = {
  'GET /api/invoice/index'(call) {
    const { companyId } = currentMembership(call)
    return { data: call.world.invoiceTitles.filter((title) => title.companyId === companyId) }
  },

  'GET /api/invoice/detail': (call) => ({ data: ownTitle(call) }),

  'POST /api/invoice/save'(call) {
    const { companyId } = currentMembership(call)
    const fields = Object.fromEntries(FIELDS.map((name) => [name, text(call, name)]))
    required(call, 'title_name')
    required(call, 'tax_number')
    if (text(call, 'id')) Object.assign(ownTitle(call), fields)
    else
      call.world.invoiceTitles.push({
        ...(fields as Omit<ServiceInvoiceTitle, 'id'>),
        id: nextId(call.world),
        companyId,
      })
    return { msg: '保存成功' }
  },

  'POST /api/invoice/del'(call) {
    const title = ownTitle(call)
    call.world.invoiceTitles = call.world.invoiceTitles.filter((held) => held !== title)
    return { msg: '删除成功' }
  },

  'GET /api/ticket/lists'(call) {
    currentMembership(call)
    const name = text(call, 'name')
    return { data: REGISTER.filter(({ title_name }) => title_name?.includes(name)) }
  },

  'POST /api/invoice/open'(call) {
    const { world } = call
    const { companyId } = administrator(call)
    const numbers = texts(call, 'order_ids')
    const orders = world.orders.filter(
      (order) =>
        order.companyId === companyId && order.state === 'paid' && numbers.includes(orderNumber(order)),
    )
    if (numbers.length === 0 || orders.length < numbers.length) throw new Refusal('只能为已支付的订单开票')
    if (
      world.serviceInvoices.some(({ request }) =>
        request.order_ids.some((number) => numbers.includes(number)),
      )
    )
      throw new Refusal('该订单已申请过发票')
    world.serviceInvoices.push({
      id: nextId(world),
      companyId,
      createdAt: world.now(),
      status: 1,
      cents: orders.reduce((sum, order) => sum + dueOf(world, order), 0),
      title: { ...ownTitle(call, 'invoice_id') },
      request: readRequest(call, numbers),
    })
    return { msg: '申请已提交' }
  },

  'GET /api/invoice/info'(call) {
    const { companyId } = administrator(call)
    const id = text(call, 'id')
    const invoice = call.world.serviceInvoices.find((held) => held.id === id && held.companyId === companyId)
    if (!invoice) throw new Refusal('发票不存在')
    return { data: invoiceRecord(invoice) }
  },
}
