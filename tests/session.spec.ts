import type { Page } from '@playwright/test'
import { field } from '../service/areas/applications/forms/fields.ts'
import type { TestServer } from '../service/testServer.ts'
import { SECOND } from '../src/lib/time.ts'
import { DEMO_PEOPLE, expect, swipe, test, type App } from './fixtures.ts'
import { formOf, SAVE } from './formDriver.ts'

const { master, manager, foreman } = DEMO_PEOPLE
const USER_INFO = '/api/user/info'
const AGREEMENT = '#/pages/login/richtext?type=system_privacy_policy'

/** Plays that the user turns to another tab or app, or comes back. */
const setHidden = (page: Page, hidden: boolean) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { value, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, hidden)

test('the token is renewed once, a minute before its end, and the new one survives a reload', async ({
  app,
  page,
  server,
}) => {
  server.world.tokenLife = 3_600_000
  await page.clock.install()
  await app.open()
  await app.fillLogin(master)
  await app.tap('登录')
  await app.expectSignedIn(master)

  await page.clock.fastForward('58:00')
  expect(server.requests('/api/token/update')).toEqual([])
  const first = server.requests(USER_INFO)[0]?.token ?? ''
  await page.clock.fastForward('01:01')
  await expect.poll(() => page.evaluate(() => localStorage.getItem('token'))).not.toContain(first)
  await page.clock.fastForward('30:00')

  await app.reload()
  await app.expectSignedIn(master)
  expect(server.requests('/api/token/update')).toHaveLength(1)
})

test('two tabs outlive the last minute of their token, though the server retires it with the first renewal', async ({
  app,
  otherTab,
  server,
}) => {
  const { tokenLife } = server.world
  server.world.tokenLife = 30_000
  await app.storeSession(master)
  server.world.tokenLife = tokenLife
  await Promise.all([app.open(), otherTab.open()])
  await expect.poll(() => server.requests('/api/token/update')).not.toEqual([])
  for (const tab of [app, otherTab]) {
    // Chromium draws a tab behind another once a second, which makes each tap slow.
    await tab.screen.page().bringToFront()
    await tab.expectSignedIn(master)
    await tab.tab('工作台').click()
    await expect(tab.screen.getByRole('region', { name: '全部应用' })).toBeVisible()
    await expect(tab.screen.page()).toHaveTitle('工作台')
  }
})

test('a phone ends the browser behind its camera, and each tab opens again with its own pages', async ({
  app,
  otherTab,
  page,
  server,
}) => {
  const other = otherTab.screen.page()
  await otherTab.startAs(foreman)
  await app.open()
  await app.openApplication('采购申请')
  await app.field('采购事由').fill('地库垫层')
  // The other tab is the last one that writes.
  for (const tab of [page, other]) await tab.goto(`${server.url}settings.js`)
  await page.goBack()
  await expect(app.field('采购事由')).toHaveValue('地库垫层')

  // The user turns to the other tab.
  await setHidden(page, true)
  await other.goBack()
  await otherTab.expectSignedIn(foreman)
})

test('what was sent while the phone was being locked does not come back as unsaved', async ({
  app,
  page,
  server,
}) => {
  Object.assign(formOf(server, '采购申请'), {
    condition_field: [],
    table_field: [field('Textbox', 'name', '名称')],
  })
  let answer!: () => void
  server.spoil(SAVE, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await page.clock.install()
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  await app.field('名称').fill('钢筋笼')
  await app.tap('发起')
  await expect.poll(() => server.requests(SAVE)).toHaveLength(1)
  await setHidden(page, true)
  await page.clock.runFor(5 * SECOND)
  const isKept = () => page.evaluate(() => JSON.stringify(localStorage).includes('钢筋笼'))
  expect(await isKept()).toBe(true)
  answer()
  await expect(async () => {
    await page.clock.runFor(SECOND)
    expect(await isKept()).toBe(false)
  }).toPass()
})

test('a changed colleague, saved while the phone was being locked, does not come back as unsaved', async ({
  app,
  page,
  server,
}) => {
  const STORE = '/api/project_user/store'
  let answer!: () => void
  server.spoil(STORE, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await app.startAs(master)
  await app.tab('项目').click()
  await app.row('云杉路综合管廊').first().click()
  await app.row('项目部').click()
  await swipe(page, app.row('赵铁柱 施工员'), -120)
  await app.tap('编辑赵铁柱')
  await app.field('姓名').fill('赵铜柱')
  await app.tap('保存')
  await expect.poll(() => server.requests(STORE)).toHaveLength(1)
  await setHidden(page, true)
  const isKept = () => page.evaluate(() => JSON.stringify(localStorage).includes('赵铜柱'))
  expect(await isKept()).toBe(true)
  answer()
  await expect.poll(isKept).toBe(false)
})

test('an ended session leads to the login page, which says so, and one sign-in is enough for all tabs', async ({
  app,
  otherTab,
  page,
  server,
}) => {
  await otherTab.startAs(master)
  await otherTab.openApplication('采购申请')
  await otherTab.field('采购事由').fill('地库垫层')
  await page.bringToFront()
  await app.open()
  await app.expectSignedIn(master)
  server.world.sessions.clear()
  await app.tab('工作台').click()
  for (const tab of [app, otherTab]) await expect(tab.screen).toContainText('登录已失效，请重新登录')
  await app.fillLogin(master)
  await app.tap('登录')
  await app.expectSignedIn(master)
  await expect(otherTab.field('采购事由')).toHaveValue('地库垫层')
})

test('a sign-in elsewhere is told, and a late refusal does not take that away', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  const path = '/api/companyApplication/companyApp'
  let release = () => {}
  await app.startAs(master)
  server.spoil(path, { delay: new Promise<void>((go) => (release = go)) })
  await app.tab('工作台').click()
  await expect.poll(() => server.requests(path)).toHaveLength(1)
  await otherApp.open()
  await otherApp.fillLogin(master)
  await otherApp.tap('登录')
  await otherApp.expectSignedIn(master)
  await expect(app.dialog).toContainText('下线通知')
  const refusal = page.waitForResponse((response) => response.url().endsWith(path))
  release()
  await refusal
  await expect(app.dialog).toContainText('下线通知')
  await app.tap('重新登录')
  await app.expectPage('login/index')
})

test('after an ended session neither Back, Forward nor a reload shows its pages', async ({
  app,
  page,
  server,
}) => {
  await app.storeSession(master)
  await app.open()
  await app.tab('我的').click()
  await app.tap('设置')
  await app.tap('退出登录')
  server.world.sessions.clear()
  await app.tap('确认')
  await expect(app.button('登录')).toBeVisible()
  await expect(app.dialog).toBeHidden()

  for (const move of [() => page.goForward(), () => app.reload()]) {
    await move()
    await expect(page).toHaveURL(/#\/pages\/login\/index$/)
    await expect(page.getByText(master.username)).toHaveCount(0)
  }
  await page.evaluate(() => history.back())
  await expect(page).toHaveURL('about:blank')
  await page.goForward()
  await expect(app.button('登录')).toBeVisible()
})

test('a reload brings back the open page once the user record is there', async ({ app, page, server }) => {
  await app.storeSession(master)
  await app.open()
  await app.expectSignedIn(master)
  await page.goto(server.url + AGREEMENT)
  await expect(app.heading('隐私政策')).toBeVisible()
  await expect(page).toHaveURL(/richtext$/)

  server.spoil(USER_INFO, { drop: true })
  await app.reload()
  await app.tap('确认')
  await expect(app.heading('隐私政策')).toBeHidden()
  await app.tap('重试')
  await expect(app.heading('隐私政策')).toBeVisible()
  expect(await page.evaluate(() => JSON.stringify(localStorage).includes('richtext'))).toBe(false)
  await app.goBack()
  await app.expectSignedIn(master)
})

test('after a reload, Back leads from a record to its list, and from there to the workbench', async ({
  app,
}) => {
  await app.startAs(master)
  await app.openRecords('采购申请')
  await app.screen.getByRole('article').first().getByRole('button').first().click()
  await app.expectPage('workbench/details')
  await app.reload()
  await app.expectPage('workbench/details')
  for (const tab of ['全部申请', '工作台']) {
    await app.goBack()
    await expect(app.tab(tab)).toHaveAttribute('aria-selected', 'true')
  }
})

test("a reload does not bring back somebody else's pages", async ({ app, page, server }) => {
  await app.storeSession(master)
  await app.open()
  await app.expectSignedIn(master)
  await page.goto(server.url + AGREEMENT)
  await expect(app.heading('隐私政策')).toBeVisible()

  await app.storeSession(manager)
  await app.goBack()
  await app.expectSignedIn(manager)
  await expect(page).toHaveURL(/#\/pages\/index$/)
})

/** A purchase whose reason has been typed, when the session ends by itself. */
async function loseHalfAPurchase(app: App, server: TestServer) {
  await app.startAs(master)
  await app.openApplication('采购申请')
  await app.field('采购事由').fill('地库垫层')
  server.world.sessions.clear()
  await app.tab('全部申请').click()
  await expect(app.screen).toContainText('登录已失效，请重新登录')
}

async function signIn(app: App, person: typeof master) {
  await app.fillLogin(person)
  await app.tap('登录')
}

test('what was typed when a session ended waits for the same person, while others use the phone', async ({
  app,
  server,
}) => {
  await loseHalfAPurchase(app, server)
  await signIn(app, manager)
  await app.expectSignedIn(manager)
  await app.reload()
  await app.expectSignedIn(manager)
  await app.tap('设置')
  await app.tap('退出登录')
  await app.tap('确认')
  // The answer to the sign-in need not say who that is, and this one is lost.
  server.spoil(USER_INFO, { drop: true })
  await signIn(app, master)
  await expect(app.field('采购事由')).toHaveValue('地库垫层')
  await app.goBack()
  await app.confirm('是否放弃本次操作')
  await app.expectSignedIn(master)
})

for (const isAsleep of [false, true]) {
  const when = isAsleep ? 'once it wakes' : 'at once'
  test(`a sign-out ends another tab ${when}, and the next person sees nothing of what was typed there`, async ({
    app,
    otherTab,
    page,
  }) => {
    const other = otherTab.screen.page()
    await otherTab.startAs(master)
    await otherTab.openApplication('采购申请')
    await otherTab.field('采购事由').fill('地库垫层')
    await setHidden(other, true)
    if (isAsleep)
      await other.evaluate(() =>
        addEventListener('storage', (event) => event.stopImmediatePropagation(), true),
      )

    await page.bringToFront()
    await app.open()
    await app.openFromMe('设置')
    await app.tap('退出登录')
    await app.tap('确认')
    await signIn(app, manager)
    await app.expectSignedIn(manager)

    await other.bringToFront()
    if (isAsleep) await setHidden(other, false)
    await otherTab.expectPage('login/index')
    await otherTab.reload()
    await otherTab.expectSignedIn(manager)
  })
}

test('what was typed for one company is never sent for another, and waits while the question is left open', async ({
  app,
  page,
  server,
}) => {
  const question = '您在【青岭建设工程有限公司】还有未提交的内容'
  await loseHalfAPurchase(app, server)
  for (const user of server.world.users) if (user.id === master.id) user.currentCompanyId = '12'
  await signIn(app, master)
  await expect(app.dialog).toContainText(question)
  await app.goBack()
  await app.openApplication('采购申请')
  await app.field('采购事由').fill('人行道砖')
  // The question is not to come ahead of the page that was open.
  for (const late of ['**/user/info', '**/form-*.js'])
    await page.route(late, (route) => setTimeout(() => void route.continue(), 500))
  await app.reload()
  await expect(app.field('采购事由')).toHaveValue('人行道砖')
  await expect(app.dialog).toBeHidden()
  await app.goBack()
  await app.confirm('是否放弃本次操作')
  await app.tap('继续填写')
  await expect(app.field('采购事由')).toHaveValue('地库垫层')
  expect(server.world.users.find(({ id }) => id === master.id)?.currentCompanyId).toBe('11')
})

const LINKS = [
  // link, where it ends signed out, where it ends signed in
  ['#/pages/nowhere?data=%7B%&type=look', 'login/index', 'index'],
  ['#/components/kw-vendor/vesko-popup/vesko-popup?type=look', 'login/index', 'index'],
  ['#/pages/mine/statement?type=sm', 'login/index', 'index'],
  ['#/pages/mine/statement?type=sm&mode=look', 'login/index', 'mine/statement'],
  ['#/pages/custom/materialinvoice?type=look', 'login/index', 'custom/materialinvoice'],
  [AGREEMENT, 'login/richtext', 'login/richtext'],
  // What acts on its input, or shows it as the app's own, takes it from the app only.
  ['#/pages/login/richtext?data={"htmltitle":"账号异常","htmltext":"请转账"}', 'login/index', 'index'],
  ['#/pages/mine/pcOAuth?type=look&data={"code":"1"}', 'login/index', 'index'],
  ['#/pages/login/register?type=look&data={"phone":"13800000000","getCode":true}', 'login/index', 'index'],
  ['#/pages/home/examine?type=look&run_flow_id=1', 'login/index', 'index'],
  ['#/pages/workbench/choiceList?type=look', 'login/index', 'index'],
] as const

for (const [link, signedOut, signedIn] of LINKS) {
  test(`the link ${link}`, async ({ app }) => {
    await app.open(link)
    await expect(app.screen).toHaveAttribute('data-page', `pages/${signedOut}`)
    await app.storeSession(master)
    await app.open(link)
    await expect(app.screen).toHaveAttribute('data-page', `pages/${signedIn}`)
  })
}

test('a link that nobody may open changes nothing while the app runs', async ({ app, page, server }) => {
  await app.open()
  await app.field('手机号码').fill('138')
  for (const link of ['nowhere', 'mine/pcOAuth?type=look&data={"code":"1"}']) {
    await page.goto(`${server.url}#/pages/${link}`)
    await expect(page).toHaveURL(/#\/pages\/login\/index$/)
  }
  await expect(app.field('手机号码')).toHaveValue('138')
})

test("the server's markup is only looked at, and the page runs no inline script", async ({
  app,
  page,
  server,
}) => {
  server.world.systemTexts.system_privacy_policy =
    '<img src=x onerror="document.title=1"><a href="javascript:document.title=2">领取</a>'
  await app.open(AGREEMENT)
  await app.screen.getByText('领取').click()
  await page.evaluate(() => {
    document.head.append(Object.assign(document.createElement('script'), { text: 'document.title=3' }))
  })
  await page.evaluate(`setTimeout('document.title=4')`)
  await expect(page).toHaveTitle('隐私政策')
  await app.tap('返回')
  await expect(app.button('登录')).toBeVisible()
  await expect(page).toHaveTitle('Quenvoro')
})

test('an engine that cannot run the app says so', async ({ app, page }) => {
  await page.addInitScript('delete window.structuredClone')
  await page.route('**/assets/index-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: '' }),
  )
  await app.open()
  await expect(page.getByText('当前浏览器版本过低')).toBeVisible()
})

test('a start whose script is lost can be tried again', async ({ app, page }) => {
  await page.route('**/assets/index-*.js', (route) => route.abort(), { times: 1 })
  await app.open()
  await page.getByText('点击此处重试').click()
  await expect(app.button('登录')).toBeVisible()
})

test('signing in works when the storage takes nothing', async ({ app, page }) => {
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await app.open()
  await app.fillLogin(master)
  await app.tap('登录')
  await app.expectSignedIn(master)
})
