import { expect, test, vi } from 'vitest'
import { MINUTE, SECOND } from '@/lib'
import { startApp } from '@/testing'
import { useDepartmentWalk, type DepartmentWalk } from './useDepartmentWalk'

test('a department that was out of reach does not open by itself later', async () => {
  let walk: DepartmentWalk | undefined
  const app = await startApp(() => (walk = useDepartmentWalk('通讯录')))
  const depart_list = [{ id: '7', depart_name: '工程部' }]
  await app.last().answer({ code: 1, data: { depart_list } })
  const [department] = walk?.view.data.value?.departments ?? []
  if (department) void walk?.open(department)
  expect(app.last().url).toContain('parent_id=7')
  await app.last().fail()
  await app.tap('确认')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(app.last().url).not.toContain('parent_id=7')
})

test('what was out of reach comes by itself later if it belongs to the search line, also to an empty one', async () => {
  let walk: DepartmentWalk | undefined
  const app = await startApp(() => (walk = useDepartmentWalk('通讯录')))
  await app.last().answer({ code: 1, data: {} })
  void walk?.refresh()
  const level = app.last()
  if (walk) walk.typed.value = '王'
  await vi.advanceTimersByTimeAsync(SECOND)
  const search = app.last()
  await level.answer({ code: 1, data: {} })
  await search.fail()
  await vi.advanceTimersByTimeAsync(MINUTE)
  await app.last().answer({ code: 1, data: { user_list: [{ id: '5' }] } })
  expect(walk?.view.data.value).toMatchObject({ keyword: '王', people: [{ id: '5' }] })

  if (walk) walk.typed.value = ''
  await app.last().fail()
  await vi.advanceTimersByTimeAsync(MINUTE)
  await app.last().answer({ code: 1, data: {} })
  expect(walk?.view.data.value).toMatchObject({ keyword: '', people: [] })
})
