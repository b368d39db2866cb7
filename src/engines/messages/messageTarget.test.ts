import { expect, test } from 'vitest'
import type { MsgMethod, MsgRecord, SysMsgLink } from '@/server'
import { messageTargetUrl, pushTarget, systemPushTarget } from './messageTarget'

const BASE = {
  log_id: '1',
  msg_id: '2',
  send_time: 3,
  is_read: 0,
  skip_id: '12',
  run_flow_id: '7',
  run_flow_step_id: '9',
} as const
const STEP = { run_flow_id: '7', run_flow_step_id: '9' }
const BOND = '/pages/custom/bond/bondIndex'
const EXAMINE = 'pages/home/examine'

// prettier-ignore
const BOTH_WAYS: [MsgMethod, Partial<MsgRecord>, string, object][] = [
  ['backlog', { url: BOND, genre: 4 }, BOND.slice(1), { searchId: '12' }],
  ['backlog', { url: BOND }, EXAMINE, { ...STEP, pageDataType: 'depositDe', customData: { id: '12' } }],
  ['backlog', { url: '/pages/custom/projectincome' }, EXAMINE, { ...STEP, pageDataType: 'projectincome' }],
  ['backlog', { url: '/pages/custom/budgetChange/budgetChangeIndex' }, EXAMINE, { ...STEP, pageDataType: 'budgetDetail', id: '12' }],
  ['backlog', { url: '/pages/home/examine?from=a%26b' }, EXAMINE, { ...STEP, id: '12', from: 'a&b' }],
  ['project', { url: '/s', type: 'supply' }, 's', { isStorage: 'yes', state: 'shipmentsEdit', type: 'look', edit_id: '12', id: '', ca_id: '' }],
  ['project', { url: '/r', type: 'reply', ca_id: '5' }, 'r', { ca_id: '5', id: '12', name: '详情', type: 'look', isproject: 'yes', infoReadChange: '1' }],
  ['project', { url: '/o' }, 'o', { option: { ...BASE, url: '/o' } }],
]

test.each(BOTH_WAYS)('%s %o opens the same from a list and from a push', (method, own, path, query) => {
  const message = { ...BASE, ...own }
  expect(messageTargetUrl(method, message)).toEqual({ path, query })
  expect(pushTarget(method, message)).toEqual({ path, query: { ...query, examineType: 'true' } })
})

test.each([
  ['report', { custom_status: 1, custom_url: '/own' }, 'own'],
  ['report', { custom_status: 1, custom_url: '', url: '/x' }, 'pages/reportForms/index'],
  ['notice', { url: '/n', name: 'a&b#100%' }, 'n'],
  ['notice', {}, ''],
] as const)('%s %o hands its page the whole message', (method, own, path) => {
  expect(messageTargetUrl(method, { ...BASE, ...own })).toMatchObject({ path, query: { ...BASE, ...own } })
})

test("a report's push is named after the notification, and needs no page of its own", () => {
  expect(pushTarget('report', { ...BASE, name: '旧名' }, '周报')).toEqual({
    path: 'pages/reportForms/index',
    query: { searchId: '12', name: '周报', examineType: 'true' },
  })
})

const pushed = { searchId: '4', examineType: 'true' }

test.each([
  [['/pages/mine/opinionMsg'], 'pages/mine/opinionMsg', { ...pushed, title: '回复' }],
  [['/pages/home/companySetQuick'], 'pages/home/companySet', { ...pushed, appeal: true }],
  [['/pages/mine/manager'], 'pages/home/systemMsg', {}],
  [['/pages/mine/invoice'], 'pages/home/systemMsg', {}],
  [['/pages/mine/opinionMsg', '/pages/mine/opinion'], 'pages/home/systemMsg', {}],
  [[], 'pages/home/systemMsg', {}],
])('a system push with the buttons %j', (urls, path, query) => {
  const url = urls.map((link): SysMsgLink => ({ title: '', url: link }))
  expect(
    systemPushTarget({ log_id: '1', send_time: 1, title: '回复', content: '', skip_id: '4', url }),
  ).toEqual({ path, query })
})
