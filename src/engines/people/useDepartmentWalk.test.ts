import { expect, test, vi } from 'vitest'
import { SECOND } from '@/lib'
import { startApp } from '@/testing'
import { useDepartmentWalk, type DepartmentWalk } from './useDepartmentWalk'

test('a department that comes after the user has searched does not take the place of what was found', async () => {
  let walk: DepartmentWalk | undefined
  const app = await startApp(() => (walk = useDepartmentWalk('通讯录')))
  const depart_list = [{ id: '7', depart_name: '工程部' }]
  await app.last().answer({ code: 1, data: { depart_list } })
  if (walk) walk.typed.value = '王'
  const [department] = walk?.view.data.value?.departments ?? []
  if (department) void walk?.open(department)
  const level = app.last()
  expect(level.url).toContain('parent_id=7')
  await vi.advanceTimersByTimeAsync(SECOND)
  await app.last().answer({ code: 1, data: { user_list: [{ id: '5' }] } })
  await level.answer({ code: 1, data: {} })
  expect(walk?.view.data.value).toMatchObject({ people: [{ id: '5' }] })
})
