// @vitest-environment node
import { expect, test } from 'vitest'
import type { ScaleGroup, ServiceOrder } from '@/server/types'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'
import { pay } from './payments.ts'

const { master, manager } = DEMO_PEOPLE
/** A solution that the company has for 6 to 20 people. */
const SOLUTION = '71'
const [OWN_SIZE, LARGER, LARGEST] = ['2', '3', '4'] as const

interface Answer {
  code: number
  msg: string
  data: ServiceOrder & { pay_code: string; list: ScaleGroup[] }
}

function startShop() {
  const world = createWorld()
  const service = createService(world)

  async function ask(path: string, fields: object, { id } = master) {
    const address = `/service/other/api/${path}`
    const headers = { token: issueToken(world, id).token }
    const isQuestion = path.startsWith('renew/')
    const answer = await (isQuestion
      ? service.request(`${address}?${new URLSearchParams({ ...fields }).toString()}`, { headers })
      : service.request(address, { method: 'POST', headers, body: JSON.stringify(fields) }))
    return (await answer.json()) as Answer
  }

  const upgrade = (scale_id: string, person = master) =>
    ask('order/upgradePackage', { scale_id, solution_id: SOLUTION }, person)
  const order = (serve_id: string, pack_id: string) =>
    ask('order/create', { params: [{ serve_id, pack_id }] })
  /** Gives what pays the order, whenever it is called. */
  async function startPaying({ data: { id } }: Answer) {
    const { data } = await ask('pay/scan', { order_id: id, pay_type: 'alipay' })
    return () => pay(world, data.pay_code.split('/').at(-1) ?? '')
  }
  const stateOf = ({ data }: Answer) => world.orders.find(({ id }) => id === data.id)?.state
  const holding = () => world.holdings.find((held) => held.companyId === QINGLING && held.goodId === SOLUTION)
  return { world, ask, upgrade, order, startPaying, stateOf, holding }
}

test('a paid upgrade closes the other open orders for its solution, so that no smaller size takes its place', async () => {
  const { upgrade, order, startPaying, stateOf, holding } = startShop()
  const [large, small, renewal] = [
    await upgrade(LARGEST),
    await upgrade(LARGER, manager),
    await order(SOLUTION, '71212'),
  ]
  const other = await order('81', '81100')
  const [payLarge, paySmall] = [await startPaying(large), await startPaying(small)]

  payLarge()
  expect(paySmall).toThrow('订单已关闭')
  expect([large, small, renewal, other].map(stateOf)).toEqual(['paid', 'cancelled', 'cancelled', 'unpaid'])
  expect(holding()?.scaleId).toBe(LARGEST)
  expect((await upgrade(LARGEST)).code).toBe(0)
  expect((await upgrade(LARGER)).code).toBe(0)
})

test('a renewal lists and takes no size below the one that still runs', async () => {
  const { ask, order, holding } = startShop()
  const namesOf = async () => {
    const { data } = await ask('renew/lists', {
      solution_id: SOLUTION,
      serve_type: 1,
    })
    return data.list.map(({ name }) => name)
  }
  expect(await namesOf()).toEqual(['6-20人', '21-50人', '51-200人'])
  Object.assign(holding() ?? {}, { scaleId: LARGER })
  expect(await namesOf()).toEqual(['21-50人', '51-200人'])
  expect((await order(SOLUTION, `71${OWN_SIZE}12`)).msg).toBe('该规模低于正在使用的规模')
  Object.assign(holding() ?? {}, { endsAt: 0 })
  expect(await namesOf()).toHaveLength(4)
})

test('a coupon that lies with an abandoned order goes to the newest choice, and lowers one price only', async () => {
  const { ask, order, startPaying, world } = startShop()
  const [abandoned, next] = [await order('81', '811000'), await order('81', '811000')]
  const idOf = ({ data }: Answer) =>
    data.items[0]?.coupon?.find(({ ticket }) => ticket.deduct_value === '20.10')?.id
  const choose = ({ data: { id: order_id } }: Answer) =>
    ask('mem_ticket/clock_ticket', { order_id, pack_id: '811000', id: idOf(next) })

  await choose(abandoned)
  const payAbandoned = await startPaying(abandoned)
  expect(idOf(await order('81', '811000'))).toBe(idOf(next))
  expect((await choose(next)).code).toBe(1)
  expect(payAbandoned).toThrow('订单金额已变化')
  ;(await startPaying(next))()
  expect(world.coupons.find(({ id }) => id === idOf(next))?.isUsed).toBe(true)
})
