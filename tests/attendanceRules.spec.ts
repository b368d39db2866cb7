import { DAY } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { manager, foreman } = DEMO_PEOPLE
const STORE = '/application/attend/store_shift'

async function openSettings(app: App) {
  await app.startAs(manager)
  await app.openApplication('考勤打卡')
  await app.tab('设置').click()
  await expect(app.row('新增班次')).toBeVisible()
}

/** The `number`th point of a shift, counted from 0. */
async function setPoint(app: App, number: number, time: string) {
  const [hour = '', minute = ''] = time.split(':')
  const point = app.screen.getByRole('button', { name: /^[上下]班打卡：/ }).nth(number)
  await app.turnTo(point, `${hour}时`, `${minute}分`)
}

const points = (app: App) => app.screen.getByRole('button', { name: /^[上下]班打卡：/ })

test('a shift over midnight is made, and a wrong time says why it is refused', async ({ app, server }) => {
  test.slow()
  await openSettings(app)
  await app.row('新增班次').click()
  await app.turnTo('员工每天打卡次数', '4次')
  await setPoint(app, 0, '20:00')
  await setPoint(app, 1, '23:00')
  await setPoint(app, 2, '01:00')
  await app.tap('保存')
  await expect(app.toast).toHaveText('请正确填写班次名称')
  await app.field('班次名称').fill('浇筑夜班')
  await app.tap('保存')
  await expect(app.toast).toHaveText('【打卡时段】配置不完全，请检查配置')
  await setPoint(app, 3, '05:30')
  await setPoint(app, 1, '02:00')
  await expect(app.toast).toHaveText('当前设置的时间点必须在下一个节点时间之前')
  await expect(points(app)).toHaveText(['20:00', '23:00', '次日01:00', '次日05:30'])
  await expect(app.row('合计工作时长')).toContainText('7小时30分钟')

  server.spoil(STORE, { refuse: { code: 0, msg: '班次名称已存在' } })
  await app.tap('保存')
  await app.confirm('班次名称已存在')
  server.spoil(STORE, { drop: true })
  await app.tap('保存')
  await app.confirm('网络连接失败')
  await expect(app.field('班次名称')).toHaveValue('浇筑夜班')
  await app.button('保存').dblclick()
  await expect(app.row('浇筑夜班')).toContainText('20:00-23:00、01:00-次日05:30')
  expect(server.requests(STORE)).toHaveLength(3)
  expect(server.world.attendPlans.at(-1)?.shifts.at(-1)).toMatchObject({
    work_time: 450,
    section: [{ end_across: 0 }, { start_across: 1, end_across: 1 }],
  })

  await app.row('浇筑夜班').click()
  await expect(points(app)).toHaveText(['20:00', '23:00', '次日01:00', '次日05:30'])
  await app.turnTo('员工每天打卡次数', '2次')
  await app.tap('保存')
  await expect(app.row('浇筑夜班')).toContainText('工作时长3小时')
  await app.row('夜班考勤组').click()
  await expect(app.row('上下班时间')).toContainText('夜班 22:00-06:00')
  await app.goBack()
  await app.row('夜班 22:00').click()
  await app.tap('删除班次')
  await app.confirm('确定删除吗？')
  await app.confirm('考勤组【夜班考勤组】正在使用该班次，无法删除')
})

test('what cannot be loaded cannot be overwritten', async ({ app, server }) => {
  await openSettings(app)
  server.spoil('/application/attend/shift_info', { drop: true })
  await app.row('白班').click()
  await app.confirm('网络连接失败')
  await expect(app.button('保存')).toHaveCount(0)
  await app.tap('重试')
  await expect(app.field('班次名称')).toHaveValue('白班')
})

test('a group gets its people, days and places, and its member works by them', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  const { world } = server
  await openSettings(app)
  await app.row('新增考勤组').click()
  await app.field('考勤组名称').fill('A&B 50% 组')

  await app.row('参与考勤人员').click()
  await app.checkbox('物资部').click()
  await app.tap('工程部的下级')
  await app.checkbox('赵铁柱').click()
  await app.tap('确定')
  await expect(app.row('参与考勤人员')).toContainText('共2人')
  await app.row('参与考勤人员').click()
  await app.row('新成员自动进入考勤组').click()
  await page.getByRole('switch', { name: '物资部' }).click()
  await app.goBack()
  await app.goBack()

  await app.row('考勤组负责人').click()
  await app.row('财务部').click()
  await app.checkbox('林晓雯').click()
  await app.tap('确定')

  await app.tap('保存')
  await expect(app.toast).toHaveText('请正确设置【规则】')
  await app.row('上下班时间').click()
  await page.getByRole('radio', { name: '应急班' }).click()
  await app.tap('确定')
  for (const day of '一二三四五六日') await app.tap(`星期${day}`)

  await app.row('新增打卡地点').click()
  await app.screen.getByRole('searchbox').fill('地铁站')
  await page.getByRole('radio', { name: '云杉路地铁站' }).click()
  await app.turnTo('打卡范围', '200米')
  await app.tap('确定')
  await app.dialog.getByRole('textbox').fill('地铁站东门')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.row(/^地铁站东门/)).toContainText('允许打卡范围200米内')

  await app.row('新增打卡地点').click()
  await expect(page.getByRole('radio').first()).toContainText('青岭建设工程有限公司')
  await app.tap('确定')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await app.button('保存').dblclick()
  await expect(app.row('A&B 50% 组')).toContainText('2人')
  expect(server.requests('/application/attend/store_group').map(({ fields }) => fields)).toMatchObject([
    {
      owner: { username: '林晓雯' },
      user: { depart: [{ isJoin: 0 }, { isJoin: 1 }] },
      location: [
        { title: '地铁站东门', offset: 200 },
        { title: '青岭建设工程有限公司', offset: 100 },
      ],
    },
  ])

  await otherApp.startAs(foreman)
  await otherApp.openApplication('考勤打卡')
  await otherApp.row(/^上班打卡 ?\d\d:\d\d:\d\d/).click()
  await expect(otherApp.toast).toContainText('打卡成功')
  expect(world.punches.at(-1)?.record).toMatchObject({ type: 1, group_name: 'A&B 50% 组' })
})

test('a rule without late cards refuses them, and only managers see the settings', async ({
  app,
  otherApp,
  server,
}) => {
  const rules = () => server.world.attendPlans.at(-1)?.rules ?? []
  // For late and early punches, but not for missing ones.
  Object.assign(rules()[0] ?? {}, { supply_types: '0,1,1' })
  await openSettings(app)
  await app.row('通用补卡规则').click()
  await expect(app.row('应用范围')).toContainText('共5个考勤组')
  await app.screen.getByRole('switch', { name: '迟到补卡' }).click()
  await app.button('保存').dblclick()
  await expect(app.row('新增补卡规则')).toBeVisible()
  expect(rules()).toMatchObject([{ supply_types: '0,0,1', max_times: 3 }])

  await otherApp.startAs(foreman)
  await otherApp.openApplication('考勤打卡')
  await expect(otherApp.tab('统计')).toBeVisible()
  await expect(otherApp.tab('设置')).toHaveCount(0)
  await otherApp.tap('返回')
  await otherApp.button('补卡申请').click()
  // A week ago, the foreman came late.
  const day = new Date(Date.now() - 7 * DAY)
  const time = ['08时', '30分']
  const two = (value: number) => String(value).padStart(2, '0')
  await otherApp.turnTo(
    '补卡时间',
    `${day.getFullYear()}年`,
    `${two(day.getMonth() + 1)}月`,
    `${two(day.getDate())}日`,
    ...time,
  )
  await expect(otherApp.screen).toContainText('08:30 迟到')
  await otherApp.tap('发起')
  await expect(otherApp.dialog).toContainText('当前管理员配置不支持【迟到】补卡')
  await otherApp.dialog.getByRole('button').click()
})
