import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, openDevTools, test, type App } from './fixtures.ts'
import { openTodos, todo } from './flowDriver.ts'

const { master, foreman } = DEMO_PEOPLE
const CATALOG = '/api/companyApplication/companyApp'

const commons = (app: App) => app.screen.getByRole('region', { name: '常用应用' }).getByRole('button')
const tile = (app: App, name: string) =>
  app.screen.getByRole('region', { name: '全部应用' }).getByRole('button', { name })

async function openWorkbench(app: App, person = foreman) {
  await app.startAs(person)
  await app.tab('工作台').click()
  await expect(commons(app).first()).toBeVisible()
}

async function chooseByHolding(page: Page, held: ReturnType<typeof tile>, item: string) {
  await held.hover()
  await page.mouse.down()
  await expect(page.getByRole('menu')).toBeVisible()
  await page.mouse.up()
  await page.getByRole('menuitem', { name: item }).click()
  await expect(page.getByRole('menu')).toBeHidden()
}

test('a new user is shown around, and makes, removes and orders common applications', async ({
  app,
  page,
  server,
}) => {
  const { world } = server
  world.guideLogs = world.guideLogs.filter(({ guide_name }) => guide_name !== 'mainWorkbench')
  world.commonApplications = [{ id: 'gone', userId: foreman.id, companyId: '11', ca_id: 'withdrawn' }]
  await openWorkbench(app)
  for (const [tip, button] of [
    ['切换项目', '下一步'],
    ['添加个人常用应用', '下一步'],
    ['长按可添加为常用应用', '完成'],
  ] as const) {
    await expect(page.getByRole('dialog', { name: '使用引导' })).toContainText(tip)
    await app.tap(button)
  }

  await app.tap('分类切换')
  await app.tap('行政人事')
  await chooseByHolding(page, tile(app, '请假申请'), '设为常用')
  await expect(commons(app)).toHaveText(['请假申请', '添加'])

  await app.tap('添加')
  const row = (name: string) => app.screen.getByRole('article', { name }).first()
  await row('付款申请').getByRole('button').dblclick()
  await expect(app.screen).toContainText('已添加（2）')
  // It goes out again, and the server says that it has come before.
  server.spoil('/api/companyApplication/addCommon', { drop: true, afterEffect: true })
  await row('用印申请').getByRole('button').click()
  await app.confirm('该应用已是常用应用')
  await expect(app.screen).toContainText('已添加（3）')

  await app.tap('设置')
  for (let place = 3; place > 1; place--) await app.button('拖动用印申请').press('ArrowUp')
  // The applications are loaded at the third try, while one of them is being removed.
  for (let tries = 0; tries < 2; tries++) server.spoil(CATALOG, { drop: true })
  const loaded = page.waitForEvent('requestfinished', (request) => request.url().endsWith(CATALOG))
  server.spoil('/api/companyApplication/delCommon', { delay: loaded })
  await app.button('完成').dblclick()
  await app.confirm('网络连接失败')
  await row('付款申请').getByRole('button', { name: '移除' }).click()
  await expect(app.screen).toContainText('已添加（2）')
  await app.tap('返回')
  await expect(commons(app)).toHaveText(['用印申请', '请假申请', '添加'])

  await chooseByHolding(page, commons(app).first(), '排序')
  await app.button('拖动用印申请').press('ArrowDown')
  await app.tap('完成')
  await expect(commons(app)).toHaveText(['请假申请', '用印申请', '添加'])
})

test('a project is searched, chosen, kept and cleared; nothing of it survives a company switch', async ({
  app,
  page,
  server,
}) => {
  await openWorkbench(app, master)
  await app.tap('请选择项目')
  await page.getByRole('searchbox').pressSequentially('望湖花')
  await expect(app.row(/编号：/)).toHaveCount(1)
  expect(server.requests('/api/project/list')).toHaveLength(2)
  await app.row('望湖花园二期').dblclick()
  await app.expectPage('index')
  await app.reload()
  await expect(app.row('望湖花园二期 编号：XM1102')).toBeVisible()
  await app.tap('清除项目')
  await app.tap('请选择项目')
  await expect(app.row('云杉路综合管廊')).toBeVisible()
  // A wrong word is taken back before its answer is there.
  server.spoil('/api/project/list', { delay: new Promise(() => {}) })
  await page.getByRole('searchbox').fill('云衫')
  await expect(app.row('云杉路综合管廊')).toBeHidden()
  await app.tap('清除')
  await app.row('云杉路综合管廊').click()
  await app.expectPage('index')

  await app.tab('首页').click()
  await app.tap('青岭建设工程有限公司')
  await app.row('澄江市政').click()
  await app.expectPage('index')
  server.spoil(CATALOG, { drop: true })
  await app.tab('工作台').click()
  await app.confirm('网络连接失败')
  await expect(app.button('请选择项目')).toBeVisible()
  await expect(commons(app)).toHaveCount(0)
  await app.tap('重试')
  await expect(tile(app, '合同登记 无权限')).toBeVisible()
})

test('a request and a search take the letters that an input method still holds', async ({
  app,
  page,
  server,
}) => {
  // As on an iPhone, where a tap on a button leaves the focus in the input.
  await page.addInitScript(() => addEventListener('mousedown', (press) => press.preventDefault()))
  const devTools = await openDevTools(page)
  const text = 'B\u2006I\u2006M'
  const compose = () =>
    devTools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await openWorkbench(app)
  await tile(app, '无权限').click()
  await page.getByLabel('申请理由').focus()
  await compose()
  await app.tap('提交申请')
  await expect.poll(() => server.world.rightRequests.at(-1)?.reason).toBe('BIM')

  await app.tap('请选择项目')
  await expect(app.row(/编号：/)).not.toHaveCount(0)
  await page.getByRole('searchbox').focus()
  await compose()
  await page.keyboard.press('Enter')
  await expect(app.row(/编号：/)).toHaveCount(0)
})

test('a right is asked for, granted and used, under whatever name the application has', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  const NAME = '合同&协议#100%'
  const contracts = server.world.applications.find(({ isRestricted }) => isRestricted)
  Object.assign(contracts ?? {}, {
    app_name: NAME,
    app_detail: '<p onclick="alert(1)">先审后签<script>alert(1)</script></p>',
  })
  await openWorkbench(app)
  await openTodos(otherApp, master)
  await tile(app, NAME).click()
  await app.tap('提交申请')
  await todo(otherApp, '赵铁柱申请使用').click()
  await otherApp.tap('同意')
  await otherApp.tap('确认')
  await expect(otherApp.toast).toHaveText('审批成功')

  await app.lockAndUnlock()
  await expect(tile(app, '无权限')).toHaveCount(0)
  await tile(app, NAME).click()
  await expect(app.heading(NAME)).toBeVisible()
  await expect(app.field('合同名称')).toBeVisible()
  await app.tap('说明')
  await expect(app.heading(`【${NAME}】说明`)).toBeVisible()
  await expect(app.screen.getByText('先审后签', { exact: true })).toBeVisible()
  await expect(page.locator('#app script, #app [onclick]')).toHaveCount(0)
})

test('larger letters cut off neither a message nor the name of an application', async ({ app, page }) => {
  const expectWhole = (text: string) =>
    expect
      .poll(() =>
        app.screen
          .getByText(text)
          .first()
          .evaluate(({ scrollWidth, clientWidth, scrollHeight, clientHeight }) => [
            scrollWidth - clientWidth,
            scrollHeight - clientHeight,
          ]),
      )
      .toEqual([0, 0])
  await app.startAs(foreman)
  // As a web view does for somebody who has set the phone's text to large.
  await page.addStyleTag({ content: 'html, body { -webkit-text-size-adjust: 150% !important }' })
  await expectWhole('提交的采购申请')
  await app.tab('工作台').click()
  await expectWhole('劳务分包合同')
})
