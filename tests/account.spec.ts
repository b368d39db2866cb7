import type { Page } from '@playwright/test'
import { DEMO_CONSOLE_CODE } from '../service/areas/accounts/index.ts'
import { newMember } from '../service/areas/companies/world.ts'
import { DEMO_CONSOLE_FIELD } from '../service/areas/files/index.ts'
import { DEMO_PASSWORD, DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { qrPicture } from './pictures.ts'

const { foreman, storekeeper } = DEMO_PEOPLE
const [PHONE, OTHER_PHONE] = ['13900000001', '13900000002']
const [FIRST, SECOND] = ['First1234', 'Second1234']

const tapRow = (app: App, title: string) => app.screen.getByRole('button', { name: title }).click()

async function fillNewPassword(app: App, password: string) {
  await app.screen.getByLabel('密码长度8~16位').fill(password)
  await app.screen.getByLabel(/^请.*确认.*密码$/).fill(password)
}

async function openRows(app: App, ...titles: string[]) {
  for (const title of titles) await tapRow(app, title)
}

async function openSettings(app: App, ...titles: string[]) {
  await app.tab('我的').click()
  await app.tap('设置')
  await openRows(app, ...titles)
}

async function signOut(app: App) {
  await openSettings(app, '退出登录')
  await app.tap('确认')
}

const stored = (page: Page, key: string) => page.evaluate((wanted) => localStorage.getItem(wanted), key)

test('registers, forgets the password, sets a new one, changes the number, and signs in with each', async ({
  app,
  page,
}) => {
  test.slow()
  await app.open()
  await app.tap('注册')
  await expect(app.heading('注册Quenvoro')).toBeVisible()
  await app.field('手机号码').fill(PHONE)
  await app.fillSmsCode(PHONE)
  await app.field('姓名').fill('钱多多')
  await fillNewPassword(app, FIRST)
  await app.tap('提交')
  await expect(app.toast).toHaveText('请认真阅读协议并勾选')
  await app.screen.getByRole('checkbox').check()
  await page.evaluate(() => localStorage.setItem('project_sn', '{"title":"别人的项目","sn":"7"}'))
  await app.button('提交').dblclick()
  await app.tap('加入企业')
  await app.tap('返回')
  await app.tap('跳过')
  await app.tab('我的').click()
  await app.tap('跳过')
  await expect(app.heading('钱多多')).toBeVisible()
  expect(await stored(page, 'project_sn')).toBe('{"title":"","sn":""}')
  await signOut(app)

  await app.tap('忘记密码?')
  await expect(app.heading('忘记密码')).toBeVisible()
  await app.field('手机号码').fill(PHONE)
  await app.fillSmsCode(PHONE)
  await fillNewPassword(app, SECOND)
  await app.tap('提交')
  await app.expectPage('login/index')
  await app.fillLogin({ phone: PHONE }, FIRST)
  await app.tap('登录')
  await app.confirm('手机号或密码错误')
  await app.field('密码').fill(SECOND)
  await app.tap('登录')

  await openSettings(app, '账号与安全', '139****0001')
  await app.field('新手机号码').fill(OTHER_PHONE)
  await app.fillSmsCode(OTHER_PHONE)
  await app.tap('确定')
  await expect(app.screen.getByText(OTHER_PHONE)).toBeVisible()
  await app.tap('返回')
  await tapRow(app, '退出登录')
  await app.tap('确认')
  await expect(app.field('手机号码')).toHaveValue(OTHER_PHONE)
  await app.fillLogin({ phone: OTHER_PHONE }, SECOND)
  await app.tap('登录')
  await app.expectSignedIn({ username: '钱多多' })
})

test('an unknown number is offered registration, with its code already on the way', async ({ app }) => {
  await app.open()
  await app.tap('忘记密码?')
  await expect(app.heading('忘记密码')).toBeVisible()
  await app.field('手机号码').fill(PHONE)
  await app.tap('获取验证码')
  await app.dialog.getByRole('button', { name: '注册' }).click()
  await expect(app.screen.getByText('后再次获得')).toBeVisible()
  await expect(app.field('手机号码')).toHaveValue(PHONE)
  await app.tap('返回')
  await app.expectPage('login/index')
})

test('whoever registers because of an invitation goes on there, with what they had typed', async ({
  app,
  page,
  server,
}) => {
  const [inviter] = server.world.memberships
  if (inviter) server.world.invitations.set('a1', inviter)
  await app.open('#/pages/mine/invitation?code=a1')
  await expect(app.field('真实姓名')).toBeVisible()
  // A chat app's menu opens the page's address in a browser.
  await app.open(new URL(page.url()).hash)
  await app.field('真实姓名').fill('钱多多')
  await app.field('手机号码').fill(PHONE)
  await app.field('申请理由(选填)').fill('测量员')
  await app.tap('获取验证码')
  await app.dialog.getByRole('button', { name: '注册' }).click()
  await expect(app.screen.getByText('后再次获得')).toBeVisible()
  await app.field('验证码').fill(server.world.smsCodes.get(PHONE)?.code ?? '')
  await app.field('姓名').fill('钱多多')
  await fillNewPassword(app, FIRST)
  await app.screen.getByRole('checkbox').check()
  await app.tap('提交')
  await app.expectPage('mine/invitation')
  await expect(app.field('真实姓名')).toHaveValue('钱多多')
  await app.fillSmsCode(PHONE)
  await app.tap('提交')
  await expect
    .poll(() => server.world.joinRequests.at(-1))
    .toMatchObject({ username: '钱多多', reason: '测量员', status: 1 })
})

const FORMS: Record<
  string,
  { path: string; button: string; fill: (app: App) => Promise<void>; wrong: string }
> = {
  register: {
    path: '/api/auth/register',
    button: '提交',
    wrong: '验证码错误或已过期',
    async fill(app) {
      await app.open()
      await app.tap('注册')
      await app.field('姓名').fill('钱多多')
      await app.field('手机号码').fill(PHONE)
      await app.field('验证码').fill('0000')
      await fillNewPassword(app, FIRST)
      await app.screen.getByRole('checkbox').check()
    },
  },
  forget: {
    path: '/api/auth/reset_pass',
    button: '提交',
    wrong: '验证码错误或已过期',
    async fill(app) {
      await app.open()
      await app.tap('忘记密码?')
      await fillNewPassword(app, FIRST)
      await app.field('手机号码').fill(foreman.phone)
      await app.field('验证码').fill('0000')
    },
  },
  password: {
    path: '/api/user/password',
    button: '确定',
    wrong: '旧密码错误',
    async fill(app) {
      await app.startAs(foreman)
      await openSettings(app, '账号与安全', '点击修改密码')
      await app.field('请输入旧密码').fill('Wrong1234')
      await fillNewPassword(app, FIRST)
    },
  },
  phone: {
    path: '/api/user/phone',
    button: '确定',
    wrong: '验证码错误或已过期',
    async fill(app) {
      await app.startAs(foreman)
      await openSettings(app, '账号与安全', '手机号')
      await app.field('新手机号码').fill(PHONE)
      await app.field('验证码').fill('0000')
    },
  },
}

for (const [name, { path, button, fill, wrong }] of Object.entries(FORMS)) {
  test(`the ${name} form tells a mistake, a refusal and a lost connection, and keeps what was typed`, async ({
    app,
    server,
  }) => {
    const typed = () =>
      app.screen
        .locator('input')
        .evaluateAll((inputs: HTMLInputElement[]) => inputs.map(({ value }) => value))
    await fill(app)
    const before = await typed()
    server.spoil(path, { refuse: { code: 0, msg: '操作过于频繁' } })
    server.spoil(path, { drop: true })
    for (const text of ['操作过于频繁', '网络连接失败', wrong]) {
      await app.tap(button)
      await app.confirm(text)
      expect(await typed()).toEqual(before)
    }
    // The lost one went out again by itself.
    expect(server.requests(path)).toHaveLength(4)
  })
}

test('a first password keeps the user signed in; a changed one signs out', async ({ app, server }) => {
  await app.startAs(storekeeper)
  await app.tap('取消')
  await openSettings(app, '账号与安全', '点击设置密码')
  await fillNewPassword(app, FIRST)
  server.spoil('/api/user/info', { drop: true })
  await app.tap('确定')
  await app.confirm('网络连接失败')

  await tapRow(app, '点击修改密码')
  await app.field('请输入旧密码').fill(FIRST)
  await app.reload()
  // No password is written down.
  await expect(app.field('请输入旧密码')).toHaveValue('')
  await app.field('请输入旧密码').fill(FIRST)
  await fillNewPassword(app, SECOND)
  server.spoil('/api/token/logout', { drop: true })
  await app.tap('确定')
  await app.confirm('网络连接失败')
  await app.tap('确定')
  await app.expectPage('login/index')
  expect(server.world.users.find(({ id }) => id === storekeeper.id)?.password).toBe(SECOND)
})

test('clearing the cache takes the messages only, and fetches them again', async ({ app, page, server }) => {
  await app.startAs(foreman)
  await openSettings(app)
  await page.evaluate(() => localStorage.setItem('kwClass12', '{}'))
  server.world.messages = server.world.messages.filter(({ method }) => method !== 'notice')
  await tapRow(app, '清除缓存')
  await app.tap('确认')
  await expect(app.button('清除缓存 0')).toBeVisible()
  expect([await stored(page, 'kwClass12'), await stored(page, 'token')]).toEqual([null, expect.any(String)])
  await app.tap('返回')
  await app.tab('首页').click()
  await expect(app.row('待办事项 3')).toBeVisible()
  await expect(app.button('公告')).toBeVisible()
})

test.describe('outside accounts', () => {
  const NICKNAME = '<img src=x>老赵'
  const weixin = { code: 'c', userInfo: { openId: 'secret-openid', nickName: NICKNAME } }

  test.beforeEach(({ app }) =>
    app.useSettings({
      device: 'double',
      doubleSystem: { os: 'ios' },
      doubleAnswers: { outsideAccounts: { weixin, apple: { errMsg: '授权被拒绝' } } },
    }),
  )

  test('an unknown one is bound to a number, signs in with one tap, and is unbound', async ({
    app,
    page,
    server,
  }) => {
    await app.open()
    await app.tap('微信')
    await app.button('同意并登录').dblclick()
    await expect(app.heading('绑定手机号')).toBeVisible()
    await expect(page).toHaveURL(/#\/pages\/login\/register$/)
    await app.field('手机号码').fill(foreman.phone)
    await app.fillSmsCode(foreman.phone)
    await app.field('姓名').fill(foreman.username)
    await fillNewPassword(app, DEMO_PASSWORD)
    await app.tap('绑定')
    await signOut(app)

    await app.screen.getByRole('checkbox').check()
    await app.button('微信').dblclick()
    await openSettings(app, '账号与安全', '账号绑定管理')
    expect(server.requests('/api/auth/third_login')).toHaveLength(2)
    await app.tap(`微信 ${NICKNAME}`)
    await app.confirm('确定要与微信解绑吗？')
    await app.tap('QQ 未绑定')
    await app.confirm('已取消授权')
    await app.tap('微信 未绑定')
    await expect(app.button(`微信 ${NICKNAME}`)).toBeVisible()
  })

  test('a cancel is silent, a failure is told, and a binding does not outlive a reload', async ({ app }) => {
    await app.open()
    await app.screen.getByRole('checkbox').check()
    await app.tap('QQ')
    await app.tap('Apple')
    await app.confirm('授权被拒绝')
    await app.tap('微信')
    await expect(app.heading('绑定手机号')).toBeVisible()
    await app.reload()
    await expect(app.button('登录')).toBeVisible()
  })

  test('the other way verifies the number first, and then asks only for name and password', async ({
    app,
    server,
  }) => {
    const three = { openid: 'waiting', type: 'qq' }
    server.world.outsideAccounts.push({ ...three, id: '9', nickname: '' })
    server.spoil('/api/user/client', { refuse: { code: 2002, msg: '', data: three } })
    await app.open()
    await app.fillLogin(foreman)
    await app.tap('登录')
    await expect(app.heading('绑定手机号码')).toBeVisible()
    await app.field('手机号码').fill(PHONE)
    await app.fillSmsCode(PHONE)
    await app.tap('确定')
    await app.field('姓名').fill('钱多多')
    await expect(app.field('验证码')).toHaveCount(0)
    await fillNewPassword(app, FIRST)
    await app.tap('绑定')
    await expect(app.heading('欢迎使用Quenvoro')).toBeVisible()
    expect(server.world.users.at(-1)?.username).toBe('钱多多')
  })
})

test('a console code has run out, is cancelled, is refused, and is confirmed once', async ({
  app,
  server,
}) => {
  async function scan(code: string) {
    await app.tap('扫一扫')
    await app.choosePicture('从相册选择', qrPicture(code))
  }
  await app.startAs(foreman)
  await app.tab('我的').click()
  await scan('javascript:throughPCfile')
  await expect(app.toast).toHaveText('无法打开该二维码')
  await scan('demo-expired')
  await app.confirm('二维码已过期')
  await scan(DEMO_CONSOLE_CODE)
  await app.tap('取消登录')
  await scan(DEMO_CONSOLE_CODE)
  server.spoil('/api/scan/login', { refuse: { code: 0, msg: '无权登录电脑端' } })
  await app.tap('确认登录')
  await app.confirm('无权登录电脑端')
  await app.button('确认登录').dblclick()
  await app.expectPage('index')
  expect(server.requests('/api/scan/login')).toHaveLength(2)
})

test('the scanner has its camera back after another app took it, and after the phone was locked', async ({
  app,
  page,
}) => {
  await app.startAs(foreman)
  await app.tab('我的').click()
  await page.evaluate(
    async (src) => {
      const picture = Object.assign(new Image(), { src })
      await picture.decode()
      const { width, height } = picture
      let count = 0
      function getUserMedia() {
        const canvas = Object.assign(document.createElement('canvas'), { width, height })
        const context = canvas.getContext('2d')
        const camera = canvas.captureStream()
        document.body.dataset.cameras = String(++count)
        if (count === 1) setTimeout(() => camera.getTracks()[0]?.stop(), 500)
        // The second one stays black.
        if (count === 3) setInterval(() => context?.drawImage(picture, 0, 0), 100)
        return Promise.resolve(camera)
      }
      Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia } })
    },
    `data:image/gif;base64,${qrPicture(DEMO_CONSOLE_CODE).toString('base64')}`,
  )
  await app.tap('扫一扫')
  await expect(page.locator('body')).toHaveAttribute('data-cameras', '2')
  const setHidden = (isHidden: boolean) =>
    page.evaluate(
      (value) => Object.defineProperty(document, 'hidden', { configurable: true, value }),
      isHidden,
    )
  await setHidden(true)
  await expect(page.locator('video')).toHaveJSProperty('srcObject.active', false)
  await setHidden(false)
  await expect(app.button('确认登录')).toBeVisible()
})

test('a scanned upload page opens in the place of the app where no tab may open', async ({
  app,
  os,
  page,
  server,
}) => {
  test.skip(os !== undefined, 'An installed app has no tabs')
  await app.startAs(foreman)
  await app.tab('我的').click()
  // As in Safari, long after the tap.
  await page.evaluate(() => void (window.open = () => null))
  await app.tap('扫一扫')
  const query = new URLSearchParams(DEMO_CONSOLE_FIELD).toString()
  await app.choosePicture('从相册选择', qrPicture(`${server.url}#/pages/custom/throughPCfile?${query}`))
  await expect(app.button('添加附件上传')).toBeVisible()
  await app.goBack()
  await app.expectPage('index')
})

for (const [picksNextCompany, logoutFault] of [
  [true, {}],
  [false, { drop: true }],
] as const) {
  test(`leaves two companies and cancels the account (the server picks the next: ${picksNextCompany})`, async ({
    app,
    page,
    server,
  }) => {
    async function leave(name: string) {
      await page.getByRole('article', { name }).getByRole('button').click()
      await app.confirm(`确定要退出"${name}工程有限公司"企业吗?`)
    }
    server.world.picksNextCompany = picksNextCompany
    server.world.memberships.push(newMember(foreman.id, '12'))
    await app.startAs(foreman)
    await page.evaluate(() => localStorage.setItem('project_sn', '{"title":"旧项目","sn":"7"}'))
    await openSettings(app, '账号与安全', '注销账号')

    await expect(page.getByRole('article')).toHaveCount(2)
    server.spoil('/api/user/company', { drop: true })
    await page.getByRole('article', { name: '青岭建设' }).getByRole('button').click()
    await app.tap('确认')
    await app.confirm('网络连接失败')
    await app.tap('重试')
    await expect(page.getByRole('article')).toHaveCount(1)
    await expect(page.locator('[data-page="pages/index"]')).toContainText('澄江市政')
    expect(await stored(page, 'project_sn')).toBe('{"title":"","sn":""}')
    expect(server.requests('/api/company/switch')).toHaveLength(picksNextCompany ? 0 : 1)

    await leave('澄江市政')
    server.spoil('/api/token/logout', logoutFault)
    await app.tap('我已知晓，确认注销')
    await app.tap('确认')
    await expect(app.toast).toHaveText('注销成功')
    await app.expectPage('login/index')
    await expect(app.screen).not.toContainText('登录已失效')
    await app.fillLogin(foreman)
    await app.tap('登录')
    await expect(app.dialog).toContainText('手机号或密码错误')
  })
}

test.describe('the update check', () => {
  const CHECK = '/admin/edition_log/app_version'

  test('offers a newer version at the start and in the settings', async ({ app, server }) => {
    server.world.appVersions = [{ version: '1.10.0', url: 'https://files.test/app', contents: '<b>更快</b>' }]
    await app.useSettings({ device: 'double', doubleSystem: { os: 'ios' } })
    await app.startAs(foreman)
    await expect(app.dialog).toContainText('发现新版本 1.10.0<b>更快</b>')
    await app.tap('立即更新')
    await openSettings(app)
    await expect(app.screen).toContainText('发现新版本1.10.0')

    server.world.appVersions = [{ version: '1.10.0', url: 'javascript:alert(1)' }]
    await tapRow(app, '当前版本')
    await app.tap('立即更新')
    await expect(app.toast).toHaveText('下载地址无效')
    expect(await app.deviceCalls('openUrl')).toEqual([['https://files.test/app']])
    expect(server.requests(CHECK)[0]?.fields).toEqual({ platform: 'ios' })
  })

  for (const version of ['1.3.6', '1.2.10', 'a failure']) {
    test(`keeps nobody from signing in after ${version}`, async ({ app, page, server }) => {
      server.world.appVersions = [{ version, url: '' }]
      if (version === 'a failure') server.spoil(CHECK, { garble: true })
      await Promise.all([page.waitForResponse(new RegExp(CHECK)), app.open()])
      await app.fillLogin(foreman)
      await app.tap('登录')
      await app.expectSignedIn(foreman)
    })
  }
})
