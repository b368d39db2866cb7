// @vitest-environment node
import { expect, test } from 'vitest'
import type { ResponseEnvelope, SignInRecord } from '@/server/records'
import { createService } from './app.ts'
import { createWorld, DEMO_PASSWORD, DEMO_PEOPLE } from './seed/index.ts'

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

test("only the company's own administrators admit somebody, once", async () => {
  const { ask, tokenOf } = startService()
  const codes = []
  for (const person of [foreman, otherMaster, manager, master]) {
    codes.push(
      (await ask('/other/api/company/audit', await tokenOf(person), { apply_id: ['1'], status: 2 })).code,
    )
  }
  expect(codes).toEqual([0, 0, 1, 0])
  expect((await ask('/other/api/user/info', await tokenOf(newcomer))).data).toMatchObject({
    company: { id: '11' },
  })
})

test('a changed profile is read back, and nothing but the profile changes', async () => {
  const { ask, tokenOf } = startService()
  const token = await tokenOf(foreman)
  await ask('/other/api/user/update', token, { username: '赵工', phone: master.phone })
  expect((await ask('/other/api/user/info', token)).data).toMatchObject({
    user: { username: '赵工', phone: foreman.phone },
  })
})
