import { DEMO_PEOPLE, expect, swipe, test, type App } from './fixtures.ts'

const IMPORT = '/api/project_progress/import'

/** From the project's overview to the second step of an import. */
async function beginImport(app: App, project: string, template: string) {
  await app.startAs(DEMO_PEOPLE.master)
  await app.tab('项目').click()
  const card = app.screen.getByRole('article').filter({ hasText: project })
  await card.getByRole('button', { name: '编号' }).click()
  await app.row('总完成比例').click()
  await app.tap('一键导入')
  await app.tap('确认')
  await app.tap(template)
  await app.tap('下一步')
}

async function addTypes(app: App, ...names: string[]) {
  for (const [index, name] of names.entries()) {
    await app.field('户型名称').fill(name)
    await app.tap(index < names.length - 1 ? '继续增加' : '保存')
  }
  await expect(app.screen.page().getByRole('dialog')).toBeHidden()
}

async function planDays(app: App, work: string) {
  await app.tap(`${work}的计划时间`)
  const calendar = app.screen.page().getByRole('dialog')
  for (const day of [/^10/, /^15/])
    await calendar.locator('.van-calendar__day').filter({ hasText: day }).click()
  await calendar.getByRole('button', { name: '确认' }).click()
  await expect(calendar).toBeHidden()
}

async function removeWork(app: App, name: string) {
  const row = app.screen.getByRole('listitem').filter({ has: app.button(`${name}的计划时间`) })
  await swipe(app.screen.page(), row, -120)
  await app.tap(`删除${name}`)
  await expect(row).toHaveCount(0)
}

const total = (app: App, name: string) =>
  app.screen.locator('dl > div').filter({ hasText: name }).getByRole('definition')

test('a residential project is built, changed on the way, and imported once whatever the network does', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  await beginImport(app, '良渚第二小学扩建', '主体及二次结构')
  await app.screen.getByRole('button', { name: '增加户型' }).click()
  await addTypes(app, 'A', 'B')

  await app.tap('增加楼栋')
  await app.field('楼栋名称').fill('1')
  await app.field('本栋单元数量').fill('1')
  await app.field('一单元总层数').fill('1')
  await app.field('一单元每层户数').fill('2')
  // A phone may end the app at any time, and a reload does the same.
  await app.reload()
  await app.expectPage('object/oneClickImport/components/createPosition/createPosition')
  await app.goBack()
  await expect(app.dialog).toContainText('是否放弃本次操作')
  await app.goBack()
  await app.turnTo('一单元01室', 'A')
  await app.tap('保存')
  await app.confirm('请先选择一单元02室的户型数据')
  await app.turnTo('一单元02室', 'B')
  await app.tap('保存')
  await app.tap('增加楼栋')
  await app.turnTo('选择复制楼栋', '第1栋')
  await app.field('楼栋名称').fill('1')
  await app.tap('保存')
  await app.confirm('楼栋名称【第1栋】已存在')
  await app.field('楼栋名称').fill('2')
  await app.tap('保存')
  await app.tap('下一步')

  for (const name of ['模板工程', '钢筋工程', '混凝土浇筑', '砌体工程']) await removeWork(app, name)
  await app.field('第2个分项').fill(' ')
  await app.tap('下一步')
  await app.confirm('请填写')
  await app.field('第2个分项').fill('构造柱及圈梁')
  await app.tap('下一步')
  await app.confirm('分项名称重复，请重新输入')
  await app.field('第2个分项').fill('预埋')
  for (const name of ['构造柱及圈梁', '预埋']) await planDays(app, name)
  await app.tap('下一步')
  await app.field('构造柱及圈梁的工程量').fill('０.１')
  await app.field('预埋的工程量').fill('0.2')
  await app.tap('应用到其他户型')
  await app.tap('保存')

  await app.reload()
  await expect(app.field('预埋的工程量')).toHaveValue('0.2')

  // Another template is looked at, and begins empty. Then A gets another name, and B goes: all else follows.
  await app.row('选择模板').click()
  await app.tap('精装修')
  await app.tap('下一步')
  await expect(app.screen.getByText('暂无数据')).toBeVisible()
  await app.tap('上一步')
  await app.tap('主体及二次结构')
  await app.tap('下一步')
  await app.tap('编辑A')
  await addTypes(app, 'A改')
  await swipe(page, app.button('编辑B'), -120)
  await app.tap('删除B')
  await app.confirm('有2个房间使用该户型')
  await app.tap('下一步')
  await app.confirm('请选择【第1栋 - 一单元 - 1楼 - 102室 - 房间类别】')
  for (const building of ['第1栋', '第2栋']) {
    const card = app.screen.getByRole('region', { name: building })
    for (const name of ['一单元', '1楼 (', '编辑一单元1楼'])
      await card.getByRole('button', { name }).last().click()
    await app.tap('删除102室')
    await app.goBack()
    await expect(app.dialog).toContainText('是否放弃本次操作')
    await app.tap('取消')
    await app.tap('保存')
    await expect(card.getByText('1层、共1户')).toBeVisible()
  }
  await app.tap('下一步')
  await app.tap('下一步')
  await expect(app.field('预埋的工程量')).toHaveValue('0.2')
  await app.tap('下一步')
  await expect(total(app, '房间')).toHaveText('2 套')
  await expect(total(app, '工程量')).toHaveText('0.6 人工')

  // The second building is refused, and then its answer gets lost.
  const unheard = { drop: true, afterEffect: true } as const
  for (const fault of [{ refuse: { code: 0, msg: '服务器繁忙' } }, unheard]) {
    server.spoil(IMPORT, {})
    server.spoil(IMPORT, fault)
    await app.tap('完成')
    await expect(app.dialog).toHaveCount(1)
    await app.confirm('重新提交将替换该项目的全部部位')
  }
  const before = server.requests(IMPORT).length
  await app.button('完成').dblclick()
  await app.expectPage('object/prjSchedule')
  expect(server.requests(IMPORT)).toHaveLength(before + 2)
  await expect(app.row('101室/A改 计划用工： 0.3人工')).toBeVisible()
  const imported = server.world.constructions.find(({ template_type }) => template_type === 'residence_main')
  expect(imported?.parts.map(({ area_name }) => area_name)).toEqual(['第1栋', '第2栋'])

  await app.row('101室/A改 计划用工： 0.3人工').click()
  await expect(app.screen.getByRole('article')).toContainText(['0.1人工', '0.2人工'])
  await app.tap('返回')
  await app.tab('统计报表').click()
  // Two buildings with one unit each.
  await expect(app.screen.getByText('计划/上报用工:0.3/0人工')).toHaveCount(4)
})

test('a custom import is sorted and thinned, and ends where its user leaves it', async ({
  app,
  page,
  server,
}) => {
  await beginImport(app, '良渚第二小学扩建', '通用工程')
  await app.tap('增加分类')
  await app.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await app.tap('增加分类')
  await app.field('分类名称').fill('室外')
  await app.tap('保存')
  for (const part of ['第1个部位', '第2个部位']) {
    await app.tap('增加部位')
    await expect(app.field(part)).toBeFocused()
    await app.field(part).fill('围墙')
  }
  await app.tap('下一步')
  await app.confirm('部位名称【围墙】不能重复')
  await app.field('第2个部位').fill('球场')
  for (const part of ['围墙', '球场']) await app.turnTo(`${part}的分类`, '室外')
  await app.tap('下一步')

  for (const name of ['土方开挖', '基础工程', '主体结构']) await removeWork(app, name)
  const handle = await app.button('拖动设备安装').boundingBox()
  if (!handle) throw new Error('The second work has no handle')
  const [x, y] = [handle.x + handle.width / 2, handle.y + handle.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x, y - handle.height * 0.6, { steps: 4 })
  await page.mouse.up()
  await expect(app.field('第1个分项')).toHaveValue('设备安装')

  await app.tap('设备安装的计划时间')
  await page.locator('.van-calendar__day').filter({ hasText: /^8/ }).click()
  await app.goBack()
  for (const name of ['设备安装', '装饰装修']) await planDays(app, name)
  await app.tap('下一步')
  for (const name of ['设备安装', '装饰装修']) await app.field(`${name}的工程量`).fill('2')
  await app.tap('下一步')
  await expect(total(app, '工程量')).toHaveText('8 人工')

  let letThrough: () => void = () => undefined
  server.spoil(IMPORT, { delay: new Promise<void>((resolve) => (letThrough = resolve)) })
  await app.tap('完成')
  await expect.poll(() => server.requests(IMPORT).length).toBe(1)
  await app.goBack()
  await app.confirm('是否退出当前导入界面？')
  await app.expectPage('object/prjSchedule')
  await expect(app.row('% 主体结构')).toBeVisible()
  letThrough()
  await app.confirm('导入未完成')
  await expect(app.row('% 围墙')).toBeVisible()
  await expect(app.row(/主体结构|球场/)).toHaveCount(0)
  expect(server.requests(IMPORT)).toHaveLength(1)
})
