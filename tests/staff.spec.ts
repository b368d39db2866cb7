import { DEMO_PEOPLE, expect, swipe, test } from './fixtures.ts'
import { drawPicture } from './pictures.ts'

const { master } = DEMO_PEOPLE

test('a site’s staff are added by an ID photo, replaced, edited and deleted', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  await app.startAs(master)
  await app.tab('项目').click()
  await app.row('云杉路综合管廊').first().click()
  await app.row('项目部').click()
  await expect(app.row('赵铁柱 施工员')).toBeVisible()

  await app.tap('新增')
  await app.tap('拍摄身份证')
  const photo = await drawPicture(page, 'id.jpg', { width: 800, height: 500 })
  server.spoil('/api/ocr/idcard', { refuse: { code: 0, msg: '无法识别' } })
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await app.confirm('无法识别')
  await app.tap('拍摄身份证')
  await app.choosePicture('从相册中选', photo.buffer, photo.mimeType)
  await expect(app.row('出生日期')).toContainText('1992-01-05')
  await expect(app.row('性别')).toContainText('女')
  await app.tap('保存')
  await app.confirm('请正确填写【联系电话】')
  await app.field('联系电话').fill('13912345678')
  await app.row('项目角色').click()
  await page.getByRole('button', { name: '安全员' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await app.button('保存').dblclick()
  await expect(app.row('钱多多 安全员')).toHaveCount(1)

  await swipe(page, app.row('钱多多 安全员'), -120)
  await app.tap('编辑钱多多')
  await expect(app.field('身份证号码')).not.toHaveValue('')
  await app.tap('选择')
  await app.row('财务部').click()
  await app.checkbox('林晓雯').click()
  await app.tap('确定')
  await expect(app.field('联系电话')).toHaveValue('13800000002')
  await expect(app.field('身份证号码')).toHaveValue('')
  await app.goBack()
  await app.confirm('若选择放弃')

  await swipe(page, app.row('钱多多 安全员'), -120)
  await app.tap('编辑钱多多')
  await app.field('姓名').fill('钱多')
  await app.tap('保存')
  await expect(app.row('钱多 安全员')).toBeVisible()
  await swipe(page, app.row('钱多 安全员'), -120)
  await app.row('赵铁柱 施工员').tap()
  await app.expectPage('object/prjDepartment')
  await swipe(page, app.row('钱多 安全员'), -120)
  await app.tap('删除钱多')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  await expect(app.row('钱多 安全员')).toBeInViewport({ ratio: 0.9 })
  await swipe(page, app.row('钱多 安全员'), -120)
  await app.tap('删除钱多')
  await app.confirm('确定要删除吗？')
  await expect(app.row('钱多')).toHaveCount(0)

  await swipe(page, app.row('赵铁柱 施工员'), -120)
  await app.tap('编辑赵铁柱')
  await app.field('姓名').fill('李娜')
  await app.field('联系电话').fill('13912345679')
  await app.tap('保存')
  await expect(app.row('李娜 施工员')).toBeVisible()
  // Somebody else has taken over from a colleague, whose account must not stay in the project.
  expect(server.world.projectStaff.find(({ username }) => username === '李娜')?.user_id).toBe('')
  await app.tab('离职人员').click()
  await app.row('黄志明 技术负责人').click()
  await expect(app.screen).toContainText('离职人员')
})

test('who sees all projects can be set where only others were stored, which stay', async ({
  app,
  server,
}) => {
  const authority = server.world.projectAuthorities.find(({ companyId }) => companyId === '11')
  const others = { project_type: 'own', visible_person: [], visible_role: [{ 401: '管理员' }] }
  Object.assign(authority ?? {}, { project: [others] })
  const save = async () => {
    await app.tap('保存')
    await app.confirm('确定保存配置吗？')
    await expect(app.toast).toHaveText('保存成功')
    await expect(app.toast).toBeEmpty()
  }
  await app.startAs(master)
  await app.tab('项目').click()
  await app.tap('项目权限配置')
  await expect(app.button('选择角色可见')).toHaveCount(2)
  // A colleague admits others while this page is open.
  Object.assign(others, { visible_role: [{ 402: '员工' }] })
  await save()
  expect(authority?.project).toEqual([others])

  await app.button('选择角色可见').first().click()
  await app.checkbox('财务人员').click()
  await app.tap('确定')
  await save()
  expect(authority?.project).toEqual([
    others,
    { project_type: 'all', visible_person: [], visible_role: [{ 403: '财务人员' }] },
  ])
})

test('visibility settings are read back as they were saved, with keys that we do not know', async ({
  app,
  server,
}) => {
  const authority = server.world.projectAuthorities.find(({ companyId }) => companyId === '11')
  Object.assign(authority?.tab[1] ?? {}, { later: ['x'] })
  await app.startAs(master)
  await app.tab('项目').click()
  await app.tap('项目权限配置')
  await app.tab('成本').click()
  await app.tap('选择项目角色可见')
  await app.checkbox('项目经理').click()
  await app.tap('确定')
  await expect(app.button('移除项目经理')).toBeVisible()
  await app.button('选择具体人员可见').last().click()
  await app.field('搜索人员姓名').fill('赵')
  await app.checkbox('赵铁柱').click()
  await app.tap('确定')
  await app.tap('保存')
  await app.confirm('确定保存配置吗？')
  await expect(app.toast).toHaveText('保存成功')
  expect(authority?.tab[1]).toMatchObject({
    later: ['x'],
    visible_person: [{ 103: '赵铁柱' }],
    visible_project: [{ 501: '项目经理' }],
  })

  await app.tap('返回')
  await app.tap('项目权限配置')
  await app.tab('成本').click()
  await app.row('项目角色可见（1）').click()
  await app.tap('移除项目经理')
  await app.goBack()
  await app.confirm('若选择放弃')
  expect(authority?.tab[1]?.visible_project).toHaveLength(1)
})
