import { DEMO_PEOPLE, DINGTALK, expect, test } from './fixtures.ts'

const { master } = DEMO_PEOPLE

test('a plain browser loads nothing of other hosts, and asks for no consent', async ({ app, page }) => {
  const files: string[] = []
  page.on('request', (request) => files.push(request.url()))
  await app.open()
  await expect(app.button('登录')).toBeVisible()
  expect(files.filter((url) => /double|dingTalk-|developer/.test(url))).toEqual([])
  expect(await page.evaluate(() => 'Capacitor' in window)).toBe(false)
})

test('the Android wrapper asks for consent once, then registers for push at the sign-in only', async ({
  app,
  page,
  server,
}) => {
  await app.useSettings({ device: 'double' })
  await app.open()
  await page.getByRole('link', { name: '《第三方SDK 收集使用信息说明》' }).click()
  const link = String((await app.deviceCalls('openUrl'))?.[0]?.[0])
  const browser = await page.context().newPage()
  await browser.goto(link)
  await expect(browser.getByText('消息推送')).toBeVisible()
  await expect(browser.getByRole('banner')).toBeHidden()
  await browser.close()

  await app.tap('拒绝并退出')
  await app.tap('退出应用')
  expect(await app.deviceCalls('quitApp')).toHaveLength(1)
  await app.tap('同意并继续')

  await page.evaluate(() =>
    Object.assign(window.deviceDouble?.answers ?? {}, { areNotificationsEnabled: false }),
  )
  await app.fillLogin(master)
  await app.tap('登录')
  await expect(app.dialog).toContainText('是否打开App通知权限?')
  await app.tap('开启')
  await expect.poll(() => app.deviceCalls('openNotificationSettings')).toHaveLength(1)

  await app.reload()
  await app.expectSignedIn(master)
  expect(server.requests('/api/user/client')).toMatchObject([{ fields: { client_id: 'double-client' } }])
  expect(await app.deviceCalls('setBadgeNumber')).toEqual([[0]])
})

test("a wrapper's back key closes pages, and leaves the app from the login page", async ({ app, page }) => {
  await app.useSettings({ device: 'double', doubleSystem: { os: 'ios' } })
  await app.open()
  await app.tap('《隐私政策》')
  await expect(app.heading('隐私政策')).toBeVisible()
  for (const quits of [0, 1]) {
    await page.evaluate(() => window.deviceDouble?.pressBackKey())
    await expect(app.button('登录')).toBeVisible()
    expect(await app.deviceCalls('quitApp')).toHaveLength(quits)
  }
})

test.describe('inside DingTalk', () => {
  test.use({ userAgent: DINGTALK })

  test('the real client loads, and no stored session is restored', async ({ app, page, server }) => {
    await app.storeSession(master)
    const client = page.waitForResponse(/dingTalk-/)
    await app.open()
    await client
    await expect(app.button('登录')).toBeVisible()
    expect(await page.evaluate(() => 'Capacitor' in window)).toBe(false)
    expect(server.requests('/api/user/info')).toEqual([])
  })

  test('an ended session leaves the micro-app', async ({ app, server }) => {
    await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
    await app.open()
    await app.fillLogin(master)
    await app.tap('登录')
    await app.expectSignedIn(master)
    server.spoil('/api/invoice/index', { refuse: { code: 2001, msg: '' } })
    await app.openFromMe('开票信息管理')
    await expect(app.toast).toHaveText('请重新进入应用')
    await expect.poll(() => app.deviceCalls('quitPage')).toHaveLength(1)
  })
})
