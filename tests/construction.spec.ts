import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { dateText } from '../src/lib/time.ts'
import { addReport, findConstruction } from '../service/areas/construction/world.ts'
import { DEMO_PEOPLE, expect, swipe, test, type App } from './fixtures.ts'
import { drawPicture } from './pictures.ts'

const PROJECT = 'XM1102'
const PARTS = '/api/project_progress/list_home'
const REPORT = '/api/project_progress/report_child'
const RENAME = '/api/project_progress/store_area'

/** It begins with its percentage. */
const card = (app: App, name: string) => app.screen.getByRole('button', { name: `% ${name}` })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })

async function openSchedule(app: App, { project = '望湖花园二期', ratio = '本月完成比例' } = {}) {
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.tab('项目').click()
  const found = app.screen.getByRole('article').filter({ hasText: project })
  await found.getByRole('button', { name: '编号' }).click()
  await app.row(ratio).click()
  await app.expectPage('object/prjSchedule')
}

/** Up to the tap that reports it: of a room's brickwork, nothing is done any more. */
async function withdrawBrickwork(app: App) {
  await openSchedule(app)
  await card(app, '102室').click()
  await app.tap('编辑砌体工程')
  await app.screen.getByRole('slider').press('Home')
}

/** Files for the next choosers that these buttons of the menu open. */
async function addFile(app: App, page: Page, item: string, file: Awaited<ReturnType<typeof drawPicture>>) {
  await app.tap('添加图片')
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), app.tap(item)])
  await chooser.setFiles(file)
}

test('a report with a photo and a video still going up reaches every figure, and can be taken back', async ({
  app,
  page,
  server,
}) => {
  await openSchedule(app)
  await app.tap('1栋')
  await page.getByRole('menuitemradio', { name: '2栋' }).click()
  await app.tap('3楼')
  await app.tap('B户型')
  await expect(card(app, '302室/B户型')).toContainText('上报用工：0人工')
  await card(app, '302室/B户型').click()
  await app.tap('编辑砌体工程')

  await app.screen.getByRole('slider').press('End')
  await addFile(app, page, '选择图片', await drawPicture(page, '客餐厅.jpg', { width: 40, height: 30 }))
  await expect(app.button('查看第1张')).toBeVisible()
  server.spoil('bucket POST', { delay: 1500 })
  const buffer = readFileSync('tests/files/clip.webm')
  await addFile(app, page, '选择视频', { name: '阳台.webm', mimeType: 'video/webm', buffer })
  server.spoil('/api/progress/storeLog', { drop: true })
  await app.button('保存').dblclick()
  await app.expectPage('object/prjAreaList')
  expect(server.requests(REPORT)).toHaveLength(1)
  expect(server.requests(REPORT)[0]?.fields).toMatchObject({
    images: [
      { title: '客餐厅', logType: 'jpg', type: 'pic' },
      { title: '阳台', logType: 'webm', type: 'video' },
    ],
  })

  // In a large project, each of the two is half a megabyte, which nobody has asked for so far.
  for (const path of ['area_list', 'statistics'])
    expect(server.requests(`/api/project_progress/${path}`)).toEqual([])

  const work = app.screen.getByRole('article').filter({ hasText: '砌体工程' })
  await expect(work).toContainText('100%')
  await expect(work.getByRole('button', { name: '播放视频' })).toBeVisible()
  await app.tap('砌体工程的历史数据')
  await app.row('上报进度 0%~100%').click()
  await expect(page.getByText('1.【上传图片】新增了客餐厅.jpg，阳台.webm')).toBeVisible()
  await app.tap('关闭')
  await app.tap('水电预埋的历史数据')
  await expect(sheet(page, '历史数据')).toContainText('暂无数据')
  await app.tap('关闭')

  await app.tap('返回')
  await expect(card(app, '302室/B户型')).toContainText('上报用工：12人工')
  await app.tab('统计报表').click()
  // The building and its unit.
  await expect(app.screen.getByText('/12人工')).toHaveCount(2)

  await app.tab('进度上报').click()
  await card(app, '302室/B户型').click()
  await app.tap('砌体工程的历史数据')
  await app.tap('删除该条记录')
  await app.confirm('仅删除本部位的记录')
  await app.tap('删除记录')
  await expect(sheet(page, '历史数据')).toContainText(/赵铁柱\s删除：.*0%~100%/)
  await app.tap('关闭')
  await expect(work.getByText('0%', { exact: true })).toBeVisible()
  await expect(work.getByRole('button', { name: '播放视频' })).toHaveCount(0)
})

async function fillNewWork(app: App, page: Page) {
  await openSchedule(app)
  await card(app, '101室/A户型').click()
  await app.tap('增加分项')
  await app.field('分项名称:').fill('保温层')
  for (const name of ['计划开始时间:', '计划结束时间:']) {
    await app.row(name).click()
    await sheet(page, '选择日期').getByRole('button', { name: '确定' }).click()
  }
  await app.field('工程量:').fill('3')
}

test('a new work and a report on it reach the rooms of one type less two, their own room, and no other', async ({
  app,
  page,
  server,
}) => {
  const parts = findConstruction(server.world, PROJECT)?.parts ?? []
  const withWork = (test: (rate: number) => boolean) =>
    parts.filter(({ works }) =>
      works.some(({ sub_name, progress_rate }) => sub_name === '保温层' && test(Number(progress_rate))),
    )
  const typeB = parts.filter(({ area_type }) => area_type === 'B户型')
  const expected = typeB.slice(2).map(({ id }) => id)

  async function chooseRooms() {
    await app.screen.getByRole('switch').click()
    await app.tap('B户型')
    for (const name of ['1栋', '一单元', '1楼', '2楼']) {
      await app.tap(`展开${name}`)
      if (name.endsWith('楼')) await page.getByRole('checkbox', { name: /02室/ }).click()
    }
  }

  await fillNewWork(app, page)
  await chooseRooms()
  server.spoil('/api/project_progress/add_child', { refuse: { code: 0, msg: '服务繁忙' } })
  await app.tap('保 存')
  await app.confirm('服务繁忙')
  await expect(page.getByRole('checkbox', { name: '3楼' })).toBeChecked()
  await app.tap('保 存')
  await app.expectPage('object/prjAreaList')
  const own = parts[0]?.id ?? ''
  expect(withWork(() => true).map(({ id }) => id)).toEqual([own, ...expected])

  await app.tap('编辑保温层')
  await app.screen.getByRole('slider').press('End')
  await chooseRooms()
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  expect(withWork((rate) => rate === 100).map(({ id }) => id)).toEqual([own, ...expected])
})

test('a half-made report on many rooms comes back whole, and names the photo that was still going up', async ({
  app,
  page,
  server,
}) => {
  const parts = findConstruction(server.world, PROJECT)?.parts ?? []
  const rooms = parts.flatMap(({ id, area_type }) => (area_type === 'B户型' ? [id] : [])).slice(1)
  await openSchedule(app)
  await card(app, '102室').click()
  await app.tap('编辑砌体工程')
  await app.screen.getByRole('slider').press('End')
  await app.screen.getByRole('switch').click()
  await app.tap('B户型')
  for (const name of ['1栋', '一单元', '1楼']) await app.tap(`展开${name}`)
  await page.getByRole('checkbox', { name: '102室' }).click()
  await addFile(app, page, '选择图片', await drawPicture(page, '客餐厅.jpg', { width: 40, height: 30 }))
  await expect(app.button('查看第1张')).toBeVisible()
  server.spoil('bucket POST', { delay: new Promise(() => {}) })
  await addFile(app, page, '选择图片', await drawPicture(page, '阳台.jpg', { width: 40, height: 30 }))
  await expect(app.screen).toContainText('正在上传1个文件')

  // The tree of rooms does not come again.
  server.spoil('/api/project_progress/area_list', { drop: true })
  await app.reload()
  await app.confirm('网络连接失败')
  await app.confirm('阳台.jpg')
  await expect(app.button('查看第1张')).toBeVisible()
  await expect(app.screen.getByRole('switch')).toBeChecked()
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  expect(server.requests(REPORT)).toMatchObject([
    { fields: { use_other: rooms, progress_rate: '100', images: [{ title: '客餐厅' }] } },
  ])
})

test('a part with a new building, unit and floor is added, found, renamed and deleted', async ({
  app,
  page,
}) => {
  await openSchedule(app)
  await app.tap('增加部位')
  await app.tap('单元：请选择')
  await expect(app.toast).toHaveText('请先选择所属楼栋')
  await app.field('房间名称').fill('101室')
  for (const [title, name] of Object.entries({ 楼栋: '9栋', 单元: '一单元', 楼层: '1楼' })) {
    await app.tap(`增加${title}`)
    await page.getByRole('textbox', { name: `${title}名称` }).fill(name)
    await app.button('保存').last().click()
  }
  await app.tap('继续增加')
  await expect(app.field('房间名称')).toHaveValue('')
  await app.field('房间名称').fill('102室')
  for (const [title, name] of Object.entries({ 楼栋: '9栋', 单元: '一单元', 楼层: '1楼' })) {
    await app.tap(`${title}：请选择`)
    await page.getByRole('radio', { name }).click()
  }
  await app.tap('保存')
  await app.expectPage('object/prjSchedule')

  await app.tap('1栋')
  await page.getByRole('menuitemradio', { name: '9栋' }).click()
  // A room without a type adds none to choose from.
  const types = page.getByRole('group', { name: '户型' }).getByRole('button')
  await expect(types).toHaveText(['全部', 'A户型', 'B户型', /^C户型/])
  await card(app, '101室').click()
  const name = page.getByRole('textbox', { name: '编辑部位名称' })
  await app.tap('9栋一单元101室')
  await name.fill('大厅')
  await app.tap('取消')
  await app.tap('9栋一单元101室')
  await expect(name).toHaveValue('101室')
  await name.fill('门厅')
  await app.tap('确定')
  await expect(app.button('9栋一单元门厅')).toBeVisible()
  await app.tap('返回')

  for (const room of ['102室', '门厅']) {
    await expect(app.toast).toBeEmpty()
    await swipe(page, card(app, room), -100)
    await app.tap(`删除${room}`)
    await app.confirm('确定要删除该部位吗？')
    // The list then draws its rows anew, which would cover the next one again.
    await expect(card(app, room)).toBeHidden()
  }
  // Nothing is left in that building.
  await expect(card(app, '101室/A户型')).toBeVisible()
  await expect(app.button('1栋')).toBeVisible()
})

test('where a room has been deleted meanwhile, the next tap reports to the others', async ({
  app,
  server,
}) => {
  const construction = findConstruction(server.world, PROJECT)
  if (!construction) throw new Error('There is no such project')
  const typeB = construction.parts.filter(({ area_type }) => area_type === 'B户型')
  await openSchedule(app)
  await card(app, '102室').click()
  await app.tap('编辑砌体工程')
  await app.screen.getByRole('slider').press('End')
  await app.screen.getByRole('switch').click()
  await app.tap('B户型')
  await expect(app.screen).toContainText(`房间: ${typeB.length}`)
  construction.parts = construction.parts.filter((part) => part !== typeB[2])
  await app.tap('保存')
  await app.confirm('所选部位不存在或已删除')
  await expect(app.screen).toContainText(`房间: ${typeB.length - 1}`)
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  const reached = construction.parts.filter(({ works }) => works[0]?.progress_rate === 100)
  expect(reached).toEqual(expect.arrayContaining(typeB.filter((part) => part !== typeB[2])))
})

test('each month has its own figures, and the list of projects follows what has been reported', async ({
  app,
  server,
}) => {
  await openSchedule(app)
  await expect(card(app, '102室')).toBeVisible()
  // A phone that wakes up without a network tells nobody about it.
  server.spoil(PARTS, { drop: true })
  await app.lockAndUnlock()
  await expect.poll(() => server.requests(PARTS)).toHaveLength(2)
  await app.tab('统计报表').click()
  const year = new Date().getFullYear() - 1
  const figures = app.screen.getByText('计划/上报用工').first()
  await expect(figures).not.toContainText(':0/0人工')
  const month = app.row(/^\d{4}-\d+$/)
  server.spoil('/api/project_progress/statistics', { drop: true })
  await app.turnTo(month, `${year}年`, '01月')
  await app.confirm('网络连接失败')
  await expect(figures).toHaveCount(0)
  await app.tap('重试')
  await expect(figures).toContainText(':0/0人工')

  for (const { works } of findConstruction(server.world, PROJECT)?.parts ?? [])
    for (const work of works) work.progress_rate = 100
  await app.tap('返回')
  await app.tap('返回')
  const project = app.screen.getByRole('article').filter({ hasText: '望湖花园二期' })
  await expect(project.getByRole('button', { name: '完成进度' })).toContainText('100%')
})

for (const picksDate of [false, true]) {
  test(`a report that was left open overnight counts for ${picksDate ? 'the day that was picked' : 'today'}`, async ({
    app,
    page,
    server,
  }) => {
    const now = Date.now()
    const day = 24 * 60 * 60 * 1000
    await page.clock.install({ time: now - day })
    await openSchedule(app)
    await card(app, '302室').click()
    await app.tap('编辑砌体工程')
    await app.screen.getByRole('slider').press('End')
    if (picksDate) {
      await app.row('上报日期：：').click()
      await sheet(page, '选择日期').getByRole('button', { name: '确定' }).click()
      await expect(sheet(page, '选择日期')).toBeHidden()
    }
    await page.clock.setSystemTime(now)
    // The first save gets lost, and changes nothing about it.
    server.spoil(REPORT, { drop: true })
    await app.tap('保存')
    await app.confirm('网络连接失败')
    await app.tap('保存')
    await expect.poll(() => server.requests(REPORT)).toHaveLength(2)
    const expected = dateText(picksDate ? now - day : now)
    expect(server.requests(REPORT)).toMatchObject(
      [1, 2].map(() => ({ fields: { reporting_time: expected } })),
    )
  })
}

test('filters that are no longer on offer fall away, after an import as after a new name', async ({
  app,
  page,
  server,
}) => {
  await openSchedule(app)
  await app.tap('2楼')
  await app.tap('B户型')
  await expect(card(app, '202室/B户型')).toBeVisible()
  for (const part of findConstruction(server.world, PROJECT)?.parts ?? []) part.area_type = '新户型'
  await app.tap('一键导入')
  await app.confirm('重新导入')
  await app.expectPage('object/oneClickImport/oneClickImport')
  await app.tap('返回')
  await expect(card(app, '202室/新户型')).toBeVisible()
  await expect(card(app, '101室')).toHaveCount(0)

  await openSchedule(app, { project: '青岭中学体育馆' })
  await app.row('全部').first().click()
  await page.getByRole('menuitemradio', { name: '训练馆' }).click()
  await card(app, '训练馆').click()
  await app.expectPage('object/prjAreaList')
  await app.screen.getByRole('button', { name: '训练馆', exact: true }).click()
  await page.getByRole('textbox', { name: '编辑部位名称' }).fill('游泳馆')
  await app.tap('确定')
  await expect(app.button('游泳馆')).toBeVisible()
  await app.tap('返回')
  await expect(card(app, '游泳馆')).toBeVisible()
})

test('a room opened from the statistics keeps its own name and neighbours, also when a move fails', async ({
  app,
  page,
  server,
}) => {
  await openSchedule(app, { ratio: '总完成比例' })
  await app.tab('统计报表').click()
  await app.row('一单元').first().click()
  server.spoil('/api/project_progress/area', { delay: 800 })
  server.spoil('/api/project_progress/area_list', { delay: 1200 })
  await app.row('201室').click()
  await app.tap('1栋一单元201室')
  await page.getByRole('textbox', { name: '编辑部位名称' }).fill('201样板间')
  await app.tap('确定')
  await expect(app.button('1栋一单元201样板间')).toBeVisible()
  expect(server.requests(RENAME).at(-1)?.fields).toMatchObject({ area_name: '1栋', area_third: '2楼' })

  server.spoil('/api/project_progress/area', { drop: true })
  await expect(async () => {
    await app.tap('下一个部位')
    await app.confirm('网络连接失败')
  }).toPass()
  await expect(app.button('1栋一单元201样板间')).toBeVisible()
  await app.tap('下一个部位')
  await expect(app.button('1栋一单元202室')).toBeVisible()
  await app.reload()
  await expect(app.button('1栋一单元202室')).toBeVisible()
  await app.tap('上一个部位')
  await expect(app.button('1栋一单元201样板间')).toBeVisible()
})

test('a report that gets lost is not taken for that of a colleague', async ({ app, server }) => {
  const work = findConstruction(server.world, PROJECT)?.parts[1]?.works[0]
  if (!work) throw new Error('There is no such work')
  await withdrawBrickwork(app)
  server.spoil(REPORT, { drop: true })
  await app.tap('保存')
  await expect.poll(() => server.requests(REPORT)).toHaveLength(1)
  addReport(server.world, work, DEMO_PEOPLE.manager.id, { progress_rate: 85 })
  await app.confirm('可能已提交成功')
  await app.expectPage('object/prjAreaEdit')
})

test('a report that the server has taken late can be changed further, and is no question by then', async ({
  app,
  server,
}) => {
  const work = findConstruction(server.world, PROJECT)?.parts[1]?.works[0]
  if (!work) throw new Error('There is no such work')
  await withdrawBrickwork(app)
  server.spoil(REPORT, { drop: true })
  await app.tap('保存')
  await app.confirm('可能已提交成功')
  const progress_rate = 0
  addReport(server.world, work, DEMO_PEOPLE.foreman.id, {
    progress_rate,
    reporting_time: dateText(Date.now()),
  })
  await app.screen.getByRole('slider').press('ArrowRight')
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  expect(work.progress_rate).toBe(1)
})

test('whoever leaves while a report is being sent sees it as soon as it has arrived', async ({
  app,
  server,
}) => {
  await withdrawBrickwork(app)
  let letThrough: () => void = () => undefined
  server.spoil(REPORT, { delay: new Promise<void>((resolve) => (letThrough = resolve)) })
  await app.tap('保存')
  await expect.poll(() => server.requests(REPORT)).toHaveLength(1)
  const arrow = app.button('返回')
  await arrow.click({ force: true })
  await expect(app.toast).toContainText('正在处理')
  await arrow.click({ force: true })
  await app.expectPage('object/prjAreaList')
  const work = app.screen.getByRole('article').filter({ hasText: '砌体工程' })
  await expect(work).toContainText('100%')
  letThrough()
  await expect(work).not.toContainText('100%')
})

test('whoever has reported sees it, and goes on to the next room, before the last one has been read again', async ({
  app,
  server,
}) => {
  await withdrawBrickwork(app)
  // The save reads the works, too.
  for (const fault of [{}, { delay: new Promise(() => {}) }])
    server.spoil('/api/project_progress/area', fault)
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  await expect(app.screen.getByRole('article').filter({ hasText: '砌体工程' })).not.toContainText('100%')
  await app.tap('下一个部位')
  await expect(app.screen).toContainText('1栋一单元103室')
})

test('a report keeps what another has brought since, and is there once after a lost answer', async ({
  app,
  page,
  server,
}) => {
  await openSchedule(app)
  await card(app, '102室').click()
  await app.tap('编辑砌体工程')
  await addFile(app, page, '选择图片', await drawPicture(page, '阳台.jpg', { width: 40, height: 30 }))
  await expect(app.button('查看第1张')).toBeVisible()

  const work = findConstruction(server.world, PROJECT)
    ?.parts.find(({ area_four }) => area_four === '102室')
    ?.works.find(({ sub_name }) => sub_name === '砌体工程')
  if (!work) throw new Error('There is no such work')
  const image = { id: '1', url: 'kitchen.jpg', type: 'pic', title: '厨房', logType: 'jpg' } as const
  addReport(server.world, work, DEMO_PEOPLE.manager.id, { progress_rate: 85, images: [image] })

  server.spoil(REPORT, { drop: true, afterEffect: true })
  await app.tap('保存')
  await app.expectPage('object/prjAreaList')
  expect(server.requests(REPORT)).toHaveLength(1)
  expect(work.progress_rate).toBe(85)
  expect(work.images.map(({ title }) => title)).toEqual(['厨房', '阳台'])
  await expect.poll(() => work.reports[0]?.describe).toMatchObject([{}, {}, { adds: [{ title: '阳台' }] }])
})
