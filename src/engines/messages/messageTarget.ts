// From a message to the page that it opens: for the lists, the DingTalk home and push alike.
import { builtInAt } from '@/engines/applications'
import type { MsgMethod, MsgRecord, SysMsgLink, SysMsgRecord } from '@/server'
import { readAddress, type Address, type PagePath } from '@/shell'

/** The links of system messages that are no plain path. Those with a `question` work in the message's company only. */
const SYSTEM_LINKS = new Map<string, { path?: PagePath; query?: Address['query']; question?: string }>([
  ['pages/home/enterprise', { path: 'pages/home/companySet', question: '进行企业信息修改？' }],
  ['pages/mine/catalog', { question: '并打开通讯录操作？' }],
  ['pages/mine/manager', { question: '进行联系管理员操作？' }],
  ['pages/mine/invoice', { question: '进行续费？' }],
  ['pages/mine/invoiceDetail', { question: '查看发票？' }],
  ['pages/home/companySetQuick', { path: 'pages/home/companySet', query: { appeal: true } }],
  ['pages/home/companyAppealAgain', { path: 'pages/home/companyAppeal', query: { again: true } }],
])

function at(url: unknown, query: Address['query']): Address {
  const address = readAddress(typeof url === 'string' ? url : '')
  return { path: address.path, query: { ...address.query, ...query } }
}

function backlogTarget({ url = '', genre, skip_id: id, run_flow_id, run_flow_step_id }: MsgRecord): Address {
  if (genre === 3 || genre === 4) return at(url, { searchId: id })
  const step = { run_flow_id, run_flow_step_id }
  const { pageDataType, loadsBy = 'step' } = builtInAt(readAddress(url).path) ?? {}
  if (!pageDataType) return at(url, { ...step, id })
  const record = { step: { id }, flow: {}, record: { customData: { id } } }[loadsBy]
  return at('pages/home/examine', { ...step, pageDataType, ...record })
}

function projectTarget(message: MsgRecord): Address {
  const { url, type, ca_id, skip_id } = message
  if (type === 'supply')
    return at(url, {
      isStorage: 'yes',
      state: 'shipmentsEdit',
      type: 'look',
      edit_id: skip_id,
      id: '',
      ca_id: '',
    })
  if (type === 'reply')
    return at(url, { ca_id, id: skip_id, name: '详情', type: 'look', isproject: 'yes', infoReadChange: '1' })
  return at(url, { option: message })
}

/** The path is empty when the message names none. */
export function messageTargetUrl(method: MsgMethod, message: MsgRecord): Address {
  if (method === 'backlog') return backlogTarget(message)
  if (method === 'project') return projectTarget(message)
  if (method !== 'report') return at(message.url, { searchId: message.skip_id, ...message })
  return at((message.custom_status && message.custom_url) || 'pages/reportForms/index', { ...message })
}

/** `title` is the notification's own. */
export function pushTarget(method: MsgMethod, message: MsgRecord, title = ''): Address {
  const name = method === 'report' ? title || message.name : undefined
  const { path, query } =
    method === 'backlog' || method === 'project'
      ? messageTargetUrl(method, message)
      : at(message.url || messageTargetUrl(method, message).path, { searchId: message.skip_id, name })
  return { path, query: { ...query, examineType: 'true' } }
}

/** With `question` when the page needs the message's company to be the current one. */
export function systemLinkTarget(link: SysMsgLink, message: SysMsgRecord): Address & { question?: string } {
  const { path, query } = at(link.url, { searchId: message.skip_id })
  const known = SYSTEM_LINKS.get(path)
  const title = path === 'pages/mine/opinionMsg' ? message.title : undefined
  const company = link.company_name ? `【${link.company_name}】` : '该公司'
  return {
    path: known?.path ?? path,
    query: { ...query, title, ...known?.query },
    question: known?.question && `是否切换到${company}${known.question}`,
  }
}

/** The page of all system messages, unless the message has a single link that works in every company. */
export function systemPushTarget(message: SysMsgRecord): Address {
  const [link, another] = Array.isArray(message.url) ? message.url : []
  const target = link?.url && !another ? systemLinkTarget(link, message) : undefined
  if (!target || target.question) return at('pages/home/systemMsg', {})
  return { path: target.path, query: { ...target.query, examineType: 'true' } }
}
