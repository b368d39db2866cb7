// @vitest-environment node
import { expect, test } from 'vitest'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'
import { discard } from '../records/savedRecords.ts'

test('an invoice of a pool is booked once, corrected as it was booked, and booked anew once that is deleted', async () => {
  const world = createWorld()
  const { token } = issueToken(world, DEMO_PEOPLE.manager.id)

  async function send(action: string, fields: object) {
    const body = JSON.stringify(fields)
    const address = `/service/application/application/ticket/${action}`
    const answer = await createService(world).request(address, { method: 'POST', headers: { token }, body })
    return ((await answer.json()) as { msg: string }).msg
  }
  const [one, other] = world.records.filter(({ main }) => main.classify_type === '' && main.status === '1')
  if (!one || !other) throw new Error('The pools are empty')
  const project_sn = world.projects[0]?.sn
  const book = (...ids: string[]) =>
    send('pool_classify', { classify_type: 'qt', ids, project_sn, ht_name: '', ht_sn: '' })

  other.main.number = one.main.number
  expect(await book(one.id, other.id)).toContain('重复勾选')
  expect(await book(one.id)).toBe('操作成功')
  expect(await book(other.id)).toContain(`${String(one.main.number)}已存在`)
  expect(await send('pool_edit', { id: one.id })).toContain('已归集')

  const { classify_id: id, classify_ca_id: ca_id } = one.main
  const { main } = world.records.find((held) => held.id === id) ?? one
  const amounts = { jine: '113', shuiqianjine: '100', shuie: '13' }
  expect(await send('store_other', { ...main, id, ca_id, ...amounts })).toBe('保存成功')
  expect(one.main).toMatchObject({ total: '113', tax: '13' })

  discard(world, one)
  expect(await send('del', { type: 'qt', id })).toBe('删除成功')
  world.records.push(one)
  expect(await book(one.id)).toBe('操作成功')
})
