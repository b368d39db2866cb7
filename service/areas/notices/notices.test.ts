// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'

const receiver = ({ id, username }: { id: string; username: string }) => ({
  user_id: id,
  workNo: id,
  username,
  read: true,
})

test('a timed notice comes at its time, also to those who were added, and a save reads it for nobody', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 20, 10) })
  const world = createWorld()
  const service = createService(world)
  const { manager, foreman, clerk } = DEMO_PEOPLE

  async function ask(path: string, fields: object, person = manager) {
    const init = { method: 'POST', headers: { token: issueToken(world, person.id).token } }
    const answer = await service.request(`/service/api/application/notice/${path}`, {
      ...init,
      body: JSON.stringify(fields),
    })
    return (await answer.json()) as { data: { jieshouren: { read: boolean }[] } }
  }
  const whoGot = () =>
    world.messages.filter(({ record }) => record.title === '放假').map(({ userId }) => userId)
  const values = {
    ca_id: '1',
    app_id: '1',
    fqr: '',
    fqrid: '',
    faqirq: '',
    gonggaobiaoti: '放假',
    gonggaofenlei: '通知',
    neironglaiyuan: '自定义内容',
    gonggaoneirong: '<p>端午</p>',
    dingshifasong: true,
    fasongshijian: '2026-05-20 12:30',
  }

  await ask('save', { ...values, id: '', jieshouren: [receiver(foreman)] })
  const id = world.notices.at(-1)?.id
  await ask('save', { ...values, id, jieshouren: [receiver(foreman), receiver(clerk)] })
  await vi.advanceTimersByTimeAsync(2 * 3_600_000)
  expect(whoGot()).toEqual([])
  await vi.advanceTimersByTimeAsync(1_800_000)
  expect(whoGot().sort()).toEqual([foreman.id, clerk.id])

  await ask('info', { id, read: 1 }, clerk)
  const { data } = await ask('info', { id, read: 1 })
  expect(data.jieshouren.map(({ read }) => read)).toEqual([false, true])
  expect(world.notices.at(-1)?.companyId).toBe(QINGLING)
})
