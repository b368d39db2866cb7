import { expect, test } from 'vitest'
import { jobLine } from './jobLine'
import { guideListOf, menusFor } from './menus'

const USERS = {
  colleague: menusFor(false, false),
  'colleague in DingTalk': menusFor(false, true),
  administrator: menusFor(true, false),
  'administrator in DingTalk': menusFor(true, true),
}

const readersOf = (row: string) =>
  Object.entries(USERS).flatMap(([user, menus]) =>
    menus.flat().some(({ name }) => name === row) ? user : [],
  )

test.each([
  ['通讯录', Object.keys(USERS)],
  ['设置', Object.keys(USERS)],
  ['组织架构', ['administrator', 'administrator in DingTalk']],
  ['应用权限申请', ['administrator', 'administrator in DingTalk']],
  ['新成员申请', ['administrator']],
  ['报表订阅审批', ['administrator']],
  ['增值服务', ['administrator in DingTalk']],
  ['活动中心', ['colleague', 'administrator']],
  ['管理后台', ['colleague', 'administrator']],
])('%s is for: %j', (row, readers) => expect(readersOf(row)).toEqual(readers))

test('the guide points at no row that the user lacks', () => {
  const steps = (menus: typeof USERS.colleague) => guideListOf(menus).map(({ el }) => el)
  expect(steps(USERS.administrator)).toContain('#approval')
  expect(steps(USERS.colleague)).not.toContain('#approval')
})

test('the line under the name takes the main job', () => {
  const job = [
    { job_name: '安全员', main_job: false },
    { job_name: '施工员', main_job: true },
  ]
  expect([jobLine({ job }), jobLine({ job, depart: { depart_name: '工程部' } })]).toEqual([
    '施工员',
    '工程部\u2003施工员',
  ])
})
