import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { askFor } from '../service/areas/workers/seed.ts'
import { sendMessage } from '../service/post.ts'
import { dateText } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, swipe, test, type App } from './fixtures.ts'
import { drawPicture } from './pictures.ts'
import type { PlayedPhone } from './playedPhone.ts'

const { master, manager } = DEMO_PEOPLE

async function openWorkers(app: App) {
  await app.startAs(master)
  await app.tab('项目').click()
  await app.row('云杉路综合管廊').first().click()
  await app.row('考勤').click()
  await app.expectPage('object/prj_attend/index')
}

/** An installed app gives it to the phone's album, any other to the user's downloads. */
async function readSavedPicture(page: Page, phone: PlayedPhone, save: () => Promise<void>): Promise<Buffer> {
  if (!phone.os) {
    const [download] = await Promise.all([page.waitForEvent('download'), save()])
    return readFile(await download.path())
  }
  await save()
  await expect.poll(() => phone.calls('Media.savePhoto')).toHaveLength(1)
  const saved = await fetch(String(phone.calls('Media.savePhoto')[0]?.path))
  return Buffer.from(await saved.arrayBuffer())
}

test('a project gets its place and its code, and each save brings a new one', async ({
  app,
  page,
  phone,
  server,
}) => {
  server.world.workerAttendance.clear()
  const [project] = server.world.projects
  if (project) project.title = 'A&B 50% 云杉路综合管廊'
  await openWorkers(app)
  await app.tap('下载二维码')
  await expect(app.toast).toHaveText('请先生成二维码')
  await page.getByRole('switch', { name: '打卡定位' }).click()
  await expect(app.row('打卡位置')).toContainText('云杉路88号')
  await app.row('打卡范围').click()
  await page.getByRole('radio', { name: '500', exact: true }).click()
  await app.row('打卡位置').click()
  await app.screen.getByRole('searchbox').fill('体育馆')
  await page.getByRole('radio', { name: '青岭中学体育馆工地' }).click()
  await app.tap('确定')
  await expect(app.row('打卡位置')).toContainText('青岭中学体育馆工地')

  const code = page.getByRole('img', { name: '工人打卡二维码' })
  await app.button('生成二维码').dblclick()
  await expect(code).toBeVisible()
  const first = await code.getAttribute('src')
  expect(server.requests('/api/project_attend/save').map(({ fields }) => fields)).toMatchObject([
    { offset: '500', address_title: '青岭中学体育馆工地', project_name: 'A&B 50% 云杉路综合管廊' },
  ])
  // A colleague changes the hours while this page is open.
  for (const config of server.world.workerAttendance.values()) config.normal_hour = 9
  await app.tap('生成二维码')
  await expect(code).not.toHaveAttribute('src', first ?? '')
  await expect(app.field('每天工作时长')).toHaveValue('9')
  await page.route((await code.getAttribute('src')) ?? '', async (route) => {
    await expect(page.getByText('下载中')).toBeVisible()
    await route.continue()
  })
  const picture = await readSavedPicture(page, phone, () => app.tap('下载二维码'))
  expect(picture.subarray(0, 3).toString()).toBe('GIF')
  await expect(app.toast).toHaveText('图片已存入手机相册')
})

test('larger letters cut off neither of the buttons for the code', async ({ app, page }) => {
  await openWorkers(app)
  await page.addStyleTag({ content: 'html body { -webkit-text-size-adjust: 200% }' })
  for (const name of ['生成二维码', '下载二维码']) {
    const [button, words] = [app.button(name), app.button(name).getByText(name)]
    const heights = await Promise.all([words, button].map(async (part) => (await part.boundingBox())?.height))
    expect(heights[0]).toBeLessThan(heights[1] ?? 0)
  }
})

test('workers are added by hand, by photo and from the known ones, confirmed and deleted', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  await openWorkers(app)
  await app.tab('工人信息').click()
  await expect(app.row(/^马永福钢筋班/)).toBeVisible()
  const before = server.world.workers.length
  await app.tap('新增')
  const save = app.button('保存')
  for (const [missing, give] of [
    ['姓名', () => app.field('姓名').fill('钱进')],
    ['手机号', () => app.field('手机号').fill('13912345678')],
    ['身份证号', () => app.field('身份证号').fill('330110199001011234')],
    ['性别', () => choose(app, page, '性别', '男')],
    ['日薪', () => app.field('日薪').fill('380')],
    [
      '班组',
      () =>
        app
          .row('所属班组')
          .click()
          .then(() => app.row('刘大成木工班').click()),
    ],
    ['工种', () => choose(app, page, '工种', '木工')],
  ] as const) {
    await save.click()
    await expect(app.toast).toHaveText(`${missing}不可为空`)
    await give()
  }
  await save.dblclick()
  await expect(app.row(/^钱进/)).toBeVisible()
  expect(server.world.workers).toHaveLength(before + 1)
  // As a phone's contacts write it.
  await app.screen.getByRole('searchbox').fill('139 1234 5678')
  await app.screen.getByRole('searchbox').press('Enter')
  await expect(app.row(/^马永福钢筋班/)).toBeHidden()
  await expect(app.row(/^钱进/)).toBeVisible()
  await app.tap('清除')

  await app.tap('新增')
  await app.tap('拍摄身份证')
  const photo = await drawPicture(page, 'id.jpg', { width: 800, height: 500 })
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await expect(app.field('姓名')).toHaveValue('钱多多')
  await expect(app.row('出生日期')).toContainText('1992-01-05')
  await expect(app.row('性别')).toContainText('女')
  await app.tap('选择工人')
  await app.row('钱进').click()
  await expect(app.row('所属班组')).toContainText('刘大成木工班')
  await app.tap('选择工人')
  await app.row('王有福').click()
  await expect(app.field('姓名')).toHaveValue('王有福')
  await expect(app.row('性别')).toContainText('男')
  // He is known from another project, where he works in another team.
  await expect(app.row('所属班组')).toContainText('请选择')
  const namesake = { username: '王有福', birth: '1992年', id_card: '330110199001019999' }
  server.spoil('/api/ocr/idcard', { refuse: { code: 1, msg: '识别成功', data: namesake } })
  await app.tap('拍摄身份证')
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await expect(app.field('身份证号')).toHaveValue(namesake.id_card)
  await expect(app.row('出生日期')).toContainText('请选择')
  await expect(app.field('手机号')).toHaveValue('')
  await app.tap('选择工人')
  await app.row('王有福').click()
  await expect(app.field('手机号')).not.toHaveValue('')
  await app.tap('拍摄身份证')
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await expect(app.field('姓名')).toHaveValue('钱多多')
  await expect(app.field('手机号')).toHaveValue('')
  // No name can be read on a blurred photo.
  server.spoil('/api/ocr/idcard', { refuse: { code: 1, msg: '识别成功', data: { sex: '男' } } })
  await app.tap('拍摄身份证')
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await expect(app.row('性别')).toContainText('男')
  await expect(app.field('姓名')).toHaveValue('钱多多')
  // The list is read again, which ends only when the next worker is open.
  server.spoil('/api/labor_user/user', { delay: 1000 })
  const isRead = page.waitForResponse(/labor_user\/user\b/)
  await app.tap('返回')
  await app.confirm('若选择放弃')

  const team = app.row(/^马永福钢筋班/)
  const [present = 0, all = 0] = ((await team.textContent()) ?? '').match(/\d+/g)?.map(Number) ?? []
  await app.row(/^周小满/).click()
  await expect(app.screen).toContainText('该工人当前是"待确定"状态')
  await isRead
  let letThrough = () => {}
  const reading = new Promise<void>((resolve) => (letThrough = resolve))
  // The save itself reads the list first.
  for (const delay of [0, reading]) server.spoil('/api/labor_user/user', { delay })
  await app.tap('确定')
  await expect(app.row(/^周小满/)).not.toContainText('待确定')
  const registrations = server.world.messages.filter(({ record }) => record.title === '周小满申请注册')
  await expect.poll(() => registrations.filter(({ record }) => record.is_read)).toHaveLength(1)
  letThrough()
  await expect(team).toContainText(`${present + 1}/${all}`)
  await swipe(page, app.row(/^冯二宝/), -150)
  await app.tap('删除冯二宝')
  await app.confirm('确定要删除该人员吗?')
  await expect(team).toContainText(`${present + 1}/${all - 1}`)
})

test('a worker who comes back loses the day of leaving, and counts again at once', async ({
  app,
  server,
}) => {
  const worker = server.world.workers.find(({ username }) => username === '许长根')
  await openWorkers(app)
  await app.tab('考勤统计').click()
  const present = app.screen.getByText('在场工人').locator('..')
  await expect(present).toContainText(/[1-9]/)
  const before = Number((await present.textContent())?.match(/\d+/)?.[0])
  await app.tab('工人信息').click()
  await expect(app.row(/^许长根/)).toContainText('离场')
  await app.row(/^许长根/).click()
  await app.row('离岗时间').click()
  await app.tap('清空')
  await expect(app.row('离岗时间')).toContainText('请选择')
  await app.tap('保存')
  await expect(app.row(/^许长根/)).not.toContainText('离场')
  await app.tab('考勤统计').click()
  await expect(present).toContainText(String(before + 1))
  expect(worker).toMatchObject({ leave_time: undefined })
})

test('the overtime in the statistics follows the hours of a day that are changed beside it', async ({
  app,
  server: { world },
}) => {
  const worker = world.workers.find(({ username }) => username === '王有福')
  if (!worker) throw new Error('The worker is missing')
  const marks = {
    worker_no: worker.worker_no,
    day: dateText(world.now()),
    is_repair: 0,
    is_anomaly: 0,
  } as const
  world.workerClocks = [
    { ...marks, clock_type: 'start', clock_time: '07:00' },
    { ...marks, clock_type: 'end', clock_time: '18:00' },
  ]
  await openWorkers(app)
  await app.tab('考勤统计').click()
  await expect(app.row(/^王有福/)).toHaveText(/1 ?10 ?2 ?0$/)
  await app.tab('考勤设置').click()
  await app.field('每天工作时长').fill('9')
  await app.tap('生成二维码')
  await expect(app.toast).toBeVisible()
  await app.tab('考勤统计').click()
  await expect(app.row(/^王有福/)).toHaveText(/1 ?10 ?1 ?0$/)
})

async function choose(app: App, page: Page, field: string, label: string) {
  await app.row(field).click()
  await page.getByRole('radio', { name: label, exact: true }).click()
}

test('any day of last month opens, and the chart is right after changing tabs', async ({ app, page }) => {
  await openWorkers(app)
  await app.tab('考勤统计').click()
  await expect(app.screen).toContainText('总工人数')
  const now = new Date()
  const last = new Date(now.getFullYear(), now.getMonth(), 0)
  const pad = (value: number) => `${value}`.padStart(2, '0')
  await app.turnTo('月份', `${last.getFullYear()}年`, `${pad(last.getMonth() + 1)}月`)
  await app.tab('工人信息').click()
  await app.tab('考勤统计').click()
  await expect(page.getByRole('figure').locator('canvas, svg').first()).toBeVisible()
  await app.row(/^王有福/).click()
  await app.expectPage('object/prj_attend/components/attenUserClock')
  await app.turnTo(
    '日期',
    `${last.getFullYear()}年`,
    `${pad(last.getMonth() + 1)}月`,
    `${pad(last.getDate())}日`,
  )
  await expect(app.row('日期')).toContainText(dateText(last))
  await expect(app.screen).toContainText(/工作时长[\d.]+小时/)
})

test('the statistics show the present figures after the phone was locked overnight', async ({
  app,
  page,
  server: { world },
}) => {
  const now = Date.now()
  await page.clock.install({ time: now - 24 * 60 * 60 * 1000 })
  world.workerClocks = []
  await openWorkers(app)
  await app.tab('考勤统计').click()
  const clockedToday = app.screen.getByText('今日打卡').locator('..')
  await expect(clockedToday).toHaveText('今日打卡0')
  const worker_no = world.workers[0]?.worker_no ?? ''
  const day = dateText(new Date())
  world.workerClocks = [
    { worker_no, day, clock_type: 'start', clock_time: '07:00', is_repair: 0, is_anomaly: 0 },
  ]
  await page.clock.setSystemTime(now)
  await app.lockAndUnlock()
  await expect(clockedToday).toHaveText('今日打卡1')
  await expect(app.row('日期')).toContainText(day)
})

test('requests are decided from their messages, and a second manager finds the decision, also if they come too late', async ({
  app,
  otherApp,
  server,
}) => {
  const { world } = server
  const worker = world.workers.find(({ username }) => username === '王有福')
  if (!worker) throw new Error('The worker is missing')
  const [repair, anomaly] = [askFor(world, 'repair', worker, 4), askFor(world, 'anomaly', worker, 5)]
  const url = '/pages/object/prj_attend/replacement'
  world.messages = []
  for (const { id } of [master, manager])
    for (const [type, skip_id] of [
      ['repair', repair.id],
      ['anomaly', anomaly.id],
    ] as const)
      sendMessage(world, id, 'project', { company_id: '11', type, title: `申请-${type}`, url, skip_id })

  async function openMessages(phone: App, person: typeof master) {
    await phone.startAs(person)
    await phone.row('项目消息').click()
    await phone.expectPage('home/listDetail')
  }
  await openMessages(app, master)
  await app.row('申请-repair').click()
  await expect(app.screen).toContainText('补卡理由')
  await app.tap('不同意')
  const confirm = app.dialog.getByRole('button', { name: '确定' })
  await confirm.click()
  await expect(app.toast).toHaveText('理由不可为空')
  await app.dialog.getByRole('textbox').fill('当天停工')
  await app.tap('取消')
  await app.goBack()
  await expect(app.dialog).toContainText('是否放弃本次操作')
  await app.reload()
  await app.tap('不同意')
  await expect(app.dialog.getByRole('textbox')).toHaveValue('当天停工')
  await confirm.dblclick()
  await app.expectPage('home/listDetail')
  expect(repair).toMatchObject({ status: 10, reason: '当天停工', clock: { is_repair: 3 } })
  await expect.poll(() => world.messages.filter(({ record }) => record.is_read)).toHaveLength(1)

  await openMessages(otherApp, manager)
  await otherApp.row('申请-anomaly').click()
  await expect(otherApp.button('同意')).toBeVisible()
  await app.row('申请-anomaly').click()
  await app.tap('同意')
  await app.confirm('同意该次异常处理?')
  await app.expectPage('home/listDetail')
  expect(anomaly.clock).toMatchObject({ clock_time: anomaly.section_time, is_anomaly: 2 })

  await otherApp.tap('不同意')
  await otherApp.dialog.getByRole('textbox').fill('时间不符')
  await otherApp.dialog.getByRole('button', { name: '确定' }).click()
  await otherApp.confirm('该申请已被处理')
  await expect(otherApp.screen).toContainText('【已同意】')
  await expect(otherApp.dialog).toHaveCount(0)
  await otherApp.tap('返回')
  await otherApp.row('申请-repair').click()
  await expect(otherApp.screen).toContainText('处理人: 周建国')
  await expect(otherApp.screen).toContainText('当天停工')
  await expect(otherApp.button('同意')).toHaveCount(0)
})
