// @vitest-environment node
import { expect, test } from 'vitest'
import type { FlowList, FlowListItem, ResponseEnvelope, SignInRecord } from '@/server/types'
import { createService } from './app.ts'
import { AREAS } from './areas/index.ts'
import { discard } from './areas/records/savedRecords.ts'
import { addRecord, expense } from './areas/records/seed.ts'
import type { Answers } from './call.ts'
import { createWorld } from './createWorld.ts'
import { DEMO_PASSWORD, DEMO_PEOPLE, QINGLING } from './people.ts'

function startService() {
  const world = { ...createWorld(), sendSms: () => undefined }
  const service = createService(world)

  /** A POST when there is a body. */
  async function ask(path: string, token = '', body?: object) {
    const init = { method: body ? 'POST' : 'GET', headers: { token }, body: JSON.stringify(body) }
    return (await (await service.request(`/service${path}`, init)).json()) as ResponseEnvelope
  }
  const login = (form: object) =>
    ask('/other/api/auth/login', '', { code: '', password: DEMO_PASSWORD, type: 2, ...form })
  const tokenOf = async ({ phone }: { phone: string }) =>
    ((await login({ phone })).data as SignInRecord).token
  return { world, ask, login, tokenOf }
}

const { master, manager, foreman, storekeeper, otherMaster, newcomer } = DEMO_PEOPLE

test.each([
  ['a wrong password', { phone: master.phone, password: 'Wrong1234' }],
  ['an empty password for an account without one', { phone: storekeeper.phone, password: '' }],
  ['a code that was never sent', { phone: master.phone, type: 1 }],
  ['a missing field', { phone: master.phone, code: undefined }],
])('signing in with %s is refused', async (_case, form) => {
  expect(await startService().login(form)).toMatchObject({ code: 0, data: null })
})

test('an SMS code works once, and only for its number', async () => {
  const { world, ask, login } = startService()
  await ask(`/other/api/sms/code?phone=${master.phone}&type=1`)
  const code = world.smsCodes.get(master.phone)?.code
  const codes = []
  for (const { phone } of [manager, master, master]) codes.push((await login({ phone, code, type: 1 })).code)
  expect(codes).toEqual([0, 1, 0])
})

test('a token ends when it is renewed, logged out or too old', async () => {
  const { world, ask, tokenOf } = startService()
  const [renewed, loggedOut, alive] = [await tokenOf(master), await tokenOf(master), await tokenOf(master)]
  await ask('/other/api/token/update', renewed, { token: renewed })
  await ask('/other/api/token/logout', loggedOut, {})
  world.tokenLife = 0
  const answers = await Promise.all(
    [alive, renewed, loggedOut, await tokenOf(master)].map((token) => ask('/other/api/user/info', token)),
  )
  expect(answers.map(({ code }) => code)).toEqual([1, 2001, 2001, 2001])
})

test('a request to the wrong server finds nothing', async () => {
  const { ask, tokenOf } = startService()
  expect((await ask('/api/api/user/info', await tokenOf(master))).code).toBe(404)
})

test('no request is answered by two areas', () => {
  const routes = AREAS.flatMap(({ answers }) =>
    Object.entries<Answers>(answers).flatMap(([server, own]) =>
      Object.keys(own).map((route) => `${server} ${route}`),
    ),
  )
  expect(routes).toHaveLength(new Set(routes).size)
})

test("only the company's own administrators admit somebody, once", async () => {
  const { world, ask, tokenOf } = startService()
  const apply_id = [world.joinRequests.at(-1)?.id]
  const codes = []
  for (const person of [foreman, otherMaster, manager, master]) {
    codes.push((await ask('/other/api/company/audit', await tokenOf(person), { apply_id, status: 2 })).code)
  }
  expect(codes).toEqual([0, 0, 1, 0])
  expect((await ask('/other/api/user/info', await tokenOf(newcomer))).data).toMatchObject({
    company: { id: '11' },
  })
})

test('a step is decided by its own approver, in their turn, once, and along the route of its amount', async () => {
  const { world, ask, tokenOf } = startService()
  const { flow } = addRecord(world, { ...expense('差旅', '差旅费', '6000.00'), by: foreman.id })
  const lowered = [{ id: 'f_baoxiaojine', value: '10.00' }]
  const tries = [
    [master, 1, []],
    [master, 2, []],
    [manager, 1, [{ id: 'f_shiyou', title: '报销事由', value: '别的' }]],
    [manager, 1, lowered],
    [manager, 1, []],
    [manager, 1, []],
    [master, 2, []],
  ] as const
  const answers = []
  for (const [person, place, table_field] of tries) {
    const step = { run_flow_id: flow[place]?.id, run_flow_step_id: flow[place]?.steps[0]?.id }
    const approval = { ...step, uid: person.id, attr_info: '', table_field }
    answers.push((await ask('/api/api/companyApplication/doApprove', await tokenOf(person), approval)).msg)
  }
  expect(answers).toEqual([
    '流程不存在，或您不是该流程的办理人',
    '该步骤已处理，或还未轮到您',
    '您不能修改报销事由',
    '审批流程与表单内容不符',
    '审批成功',
    '该步骤已处理，或还未轮到您',
    '审批成功',
  ])
})

test("to-dos, my flows and the recycle bin name the page of a record's application", async () => {
  const { world, ask, tokenOf } = startService()
  const custom_url = '/pages/custom/bond/bondIndex'
  for (const application of world.applications) application.custom_url = custom_url
  const story = { ...expense('差旅', '差旅费', '80.00'), by: foreman.id }
  discard(world, addRecord(world, story))
  addRecord(world, story)

  const token = await tokenOf(foreman)
  const query = new URLSearchParams({ uid: foreman.id, company_id: QINGLING, page: '1', param: '{}' })
  const lists = [`/api/api/myFlow/flow?${query}`, `/api/api/recycle/list?${query}`]
  const answers = await Promise.all(lists.map((path) => ask(path, token)))
  const urls = answers.map(({ data }) => (data as FlowList<FlowListItem>).list[0]?.url)
  expect([world.messages[0]?.record.url, ...urls]).toEqual([custom_url, custom_url, custom_url])
})

test('a changed profile is read back, and nothing but the profile changes', async () => {
  const { ask, tokenOf } = startService()
  const token = await tokenOf(foreman)
  await ask('/other/api/user/update', token, { username: '赵工', phone: master.phone })
  expect((await ask('/other/api/user/info', token)).data).toMatchObject({
    user: { username: '赵工', phone: foreman.phone },
  })
})
