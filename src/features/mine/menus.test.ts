import { expect, test } from 'vitest'
import { jobLine } from './jobLine'
import { guideListOf, menusFor } from './menus'

test.each([
  [
    true,
    true,
    '我的流程 回收站 组织架构 通讯录 应用权限申请|客服与帮助 增值服务 视频中心|开票信息管理 设置',
    2,
  ],
  [false, false, '我的流程 回收站 通讯录|活动中心 客服与帮助 视频中心|管理后台 开票信息管理 设置', 2],
  [
    true,
    false,
    '我的流程 回收站 组织架构 通讯录 新成员申请 报表订阅审批 应用权限申请|活动中心 客服与帮助 视频中心|管理后台 开票信息管理 设置',
    4,
  ],
])('administrator: %s, inside DingTalk: %s', (isAdministrator, isDingTalk, names, steps) => {
  const menus = menusFor(isAdministrator, isDingTalk)
  expect(menus.map((menu) => menu.map(({ name }) => name).join(' ')).join('|')).toBe(names)
  expect(guideListOf(menus)).toHaveLength(steps)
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
