import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, test } from './fixtures.ts'
import { drawPicture } from './pictures.ts'

const { master, foreman, clerk, surveyor, newcomer } = DEMO_PEOPLE

const tick = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true })

test('a department is added, moved and filled, and whoever becomes an administrator can do the same', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  await app.startAs(master)
  await app.openFromMe('组织架构')
  await app.tap('增加部门')
  await app.tap('完成')
  await expect(app.toast).toHaveText('请填写部门名称')
  await app.field('部门名称').fill('测量队')
  await app.button('完成').dblclick()
  await expect(app.row('测量队（0）')).toHaveCount(1)

  await app.tap('操作')
  await app.row('测量队').click()
  await app.tap('编辑')
  await app.row('上级部门').click()
  await tick(page, '工程部').click()
  await app.tap('确定')
  await app.tap('完成')
  await expect(app.row('测量队')).toBeHidden()
  await app.tap('取消')

  await app.row('工程部').click()
  await app.row('测量队').click()
  await app.row('增加人员').click()
  await app.field('搜索关键词').fill('志明')
  await tick(page, '黄志明 测量员').click()
  await app.tap('确定')
  await app.row('黄志明').click()
  await app.tap('编辑')
  await app.row('所属角色').click()
  await tick(page, '管理员').click()
  await app.button('关闭').last().click()
  await app.tap('确定')
  await expect(app.row('黄志明')).toContainText('管理员')

  await otherApp.startAs(surveyor)
  await otherApp.openFromMe('组织架构')
  await otherApp.row('工程部（5）').click()
  await otherApp.tap('操作')
  await otherApp.row('测量队').click()
  await otherApp.tap('删除')
  await otherApp.confirm('确定要删除吗？')
  await otherApp.confirm('部门内还有下级部门或人员，不能删除')
  await otherApp.tap('取消')
  server.world.memberships.forEach((held) => held.userId === surveyor.id && (held.roleIds = []))
  await otherApp.row('赵铁柱').click()
  await otherApp.tap('移除')
  await otherApp.confirm('确定要删除吗？')
  await otherApp.confirm('仅企业管理员可以操作')
})

test('a colleague is found, called and removed, and Back clears the search before it climbs', async ({
  app,
  server,
}) => {
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  await app.startAs(master)
  await app.openFromMe('通讯录')
  await app.row('工程部').click()
  await app.field('搜索关键词').fill('文静')
  await app.row('郑文静').click()
  await app.tap('拨打电话')
  expect(await app.deviceCalls('openUrl')).toEqual([[`tel:${clerk.phone}`]])
  server.spoil('/api/company/del_user', { refuse: { code: 0, msg: '系统繁忙' } })
  await app.tap('删除')
  await app.confirm(`确定要将【${clerk.username}】从公司移除吗？`)
  await app.confirm('系统繁忙')
  await app.tap('删除')
  await app.confirm(`确定要将【${clerk.username}】从公司移除吗？`)
  await expect(app.screen).toContainText('加载完毕')
  await app.goBack()
  await expect(app.row('云杉路项目部（3人）')).toBeVisible()
  await app.goBack()
  await app.row('总经办').click()
  await app.row(master.username).click()
  await expect(app.screen).toContainText('总经理')
  await expect(app.button('删除')).toBeHidden()
})

test('an invitation goes to three contacts, and whoever opens it stands in the address book soon', async ({
  app,
  otherApp,
  server,
}) => {
  test.slow()
  server.world.joinRequests = []
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  await app.startAs(master)
  await app.openFromMe('通讯录')
  await app.row('邀请成员加入').click()
  await app.tap('短信邀请')
  await app.tap('确定')
  await expect(app.toast).toHaveText('请至少勾选一个')
  for (const name of ['陈师傅', '李工', '王队长']) await app.checkbox(name).click()
  await app.tap('确定')
  const [[numbers, text]] = (await app.deviceCalls('writeSms')) as [[string[], string]]
  expect(numbers).toEqual(['13700001001', '13700001002', '13700001003'])

  const link = /#.*$/.exec(text)?.[0] ?? ''
  await otherApp.open(link)
  await expect(otherApp.heading('青岭建设工程有限公司')).toBeVisible()
  await otherApp.tap('提交')
  await otherApp.field('真实姓名').fill(newcomer.username)
  await otherApp.field('手机号码').fill(newcomer.phone)
  await otherApp.reload()
  await expect(otherApp.field('真实姓名')).toHaveValue(newcomer.username)
  await otherApp.fillSmsCode(newcomer.phone)
  await otherApp.button('提交').dblclick()
  await expect(otherApp.toast).toHaveText('申请已提交')
  await expect(otherApp.dialog).toContainText('是否下载app?')
  await otherApp.tap('取消')
  await expect(otherApp.field('真实姓名')).toHaveValue('')
  expect(server.world.joinRequests).toMatchObject([
    { userId: newcomer.id, inviter: master.username, status: 1 },
  ])

  await app.open(link)
  await expect(app.heading('青岭建设工程有限公司')).toBeVisible()
  await app.open()
  await app.openFromMe('新成员申请')
  await app.tap('同意')
  await app.confirm('确定要【通过】吗？')
  await expect(app.screen).toContainText('已同意')
  await app.open()
  await app.openFromMe('通讯录')
  await app.field('搜索关键词').fill(newcomer.username)
  await expect(app.row(newcomer.username)).toBeVisible()
})

test('a profile keeps its former picture until the new one is stored', async ({ app, page, server }) => {
  await app.startAs(foreman)
  await app.openFromMe('个人资料')
  const photo = await drawPicture(page, 'me.jpg', { width: 4000, height: 3000 })
  server.spoil('/oss/file/save', { drop: true })
  await app.choosePicture('头像：选择图片', photo.buffer, photo.mimeType)
  await expect(app.dialog).toContainText('1张图片上传失败')
  await app.tap('放弃')
  await expect(app.screen.locator('img')).toHaveCount(0)
  await app.choosePicture('头像：选择图片', photo.buffer, photo.mimeType)
  await app.field('姓名').fill('')
  await app.tap('确定')
  await expect(app.toast).toHaveText('请正确填写姓名')
  await app.field('姓名').fill('赵大柱')
  await app.tap('确定')
  await expect(app.heading('赵大柱')).toBeVisible()
  expect(server.world.users.find(({ id }) => id === foreman.id)?.avatar).toContain('head')
})
