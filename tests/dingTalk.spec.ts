import type { Page } from '@playwright/test'
import type { DoubleAnswers } from '@/device/double'
import type { Fault } from '../service/testServer.ts'
import { DEMO_PEOPLE, DINGTALK, expect, test, type App } from './fixtures.ts'

const ENTRY = '#/pages/login/c-ponents/dingdingLogin'
const LOGIN = '/api/auth/third_login'
const { foreman, master } = DEMO_PEOPLE

const useDouble = (app: App, doubleAnswers: Partial<DoubleAnswers> = {}) =>
  app.useSettings({ device: 'double', doubleSystem: { isWrapper: false }, doubleAnswers })

async function expectFinalFailure(app: App, page: Page, text: string) {
  await expect(app.toast).toHaveText(text)
  await page.clock.runFor('04:00')
  expect(await app.deviceCalls('quitPage')).toHaveLength(1)
  expect(await page.evaluate(() => localStorage.length)).toBe(0)
  await expect(app.button('进入')).toHaveCount(0)
}

test('outside DingTalk, its entry address wipes nothing', async ({ app }) => {
  await app.storeSession(master)
  await app.open(ENTRY)
  await app.expectSignedIn(master)
})

test.describe('inside DingTalk', () => {
  test.use({ userAgent: DINGTALK })

  test('the first entry is authorised; a reload and the next entry sign in without', async ({
    app,
    page,
    server,
  }) => {
    await useDouble(app, { dingTalkVersion: '10.0' })
    await app.open(`${ENTRY}?corpId=ding1&appMethod=store`)
    await app.tap('进入')
    await app.expectSignedIn(foreman)

    await app.reload()
    await app.tab('我的').click()
    await app.tap('设置')
    await expect(app.heading('设置')).toBeVisible()
    await expect(app.button('退出登录')).toHaveCount(0)
    expect(await page.evaluate(() => localStorage.getItem('appMethod'))).toBe('"store"')

    await page.evaluate(() => sessionStorage.setItem('temporaryCorpId', 'ding2'))
    await app.open(`${ENTRY}?corpId=$CORPID$`)
    await expect(app.button('进入')).toBeVisible()
    const [authorisation, login] = [
      { type: 'ding', code: 'double' },
      { type: 'h5_ding', code: 'demo-ding', corpId: 'ding1' },
    ]
    const sent = server.requests(LOGIN).map(({ fields }) => fields)
    expect(sent).toEqual([authorisation, login, login, authorisation, { ...login, corpId: 'ding2' }])
  })

  test('what was stored while the phone was locked is forgotten once the app is in use again', async ({
    app,
    page,
  }) => {
    await useDouble(app)
    await app.open(`${ENTRY}?corpId=ding1`)
    await app.tap('进入')
    await app.expectSignedIn(foreman)
    for (const hidden of [true, false]) {
      const storesPages = await page.evaluate((value) => {
        Object.defineProperty(document, 'hidden', { value, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
        return JSON.stringify(localStorage).includes('pages/index')
      }, hidden)
      expect(storesPages).toBe(hidden)
    }
  })

  test("on an iPhone, the main page's Back leaves the micro-app", async ({ app }) => {
    await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false, os: 'ios' } })
    await app.open(`${ENTRY}?corpId=ding1`)
    await app.tap('进入')
    await app.expectSignedIn(foreman)
    await app.goBack()
    await expect.poll(() => app.deviceCalls('quitApp')).toHaveLength(1)
    await app.expectPage('index')
  })

  const refuse = { code: 0, msg: '' }
  const FAILURES: [
    string,
    string,
    { corpId?: string; answers?: Partial<DoubleAnswers>; faults?: Fault[] },
  ][] = [
    ['no organisation', '登录失败，请重新进入应用', { corpId: '$CORPID$' }],
    [
      'an old client',
      '你的钉钉版本低于6.0.5版本，无法登录，请尽快升级到最新版本',
      { answers: { dingTalkVersion: '6.0.4' } },
    ],
    ['a declined panel', '进入应用失败,请联系客服处理', { answers: { dingTalkPanel: { status: 'cancel' } } }],
    ['a failed panel', '钉钉授权失败,请重新尝试', { answers: { dingTalkPanel: null } }],
    ['a lost authorisation', '登录失败，请稍后重试', { faults: [{ drop: true }] }],
    ['no login code', '登录失败，请重新进入应用', { answers: { dingTalkLoginCode: '' } }],
    ['a refused login', '登录失败,请重新进入应用', { faults: [{}, { refuse }] }],
    [
      'a login that names nobody',
      '登录失败,请重新进入应用',
      { faults: [{}, { refuse: { code: 1, msg: '', data: { token: 'T', expires: 3_600_000 } } }] },
    ],
  ]

  for (const [cause, text, { corpId = 'ding1', answers, faults = [] }] of FAILURES) {
    test(`${cause} is told, and the micro-app is left once`, async ({ app, page, server }) => {
      for (const fault of faults) server.spoil(LOGIN, fault)
      await useDouble(app, answers)
      await page.clock.install()
      await app.open(`${ENTRY}?corpId=${corpId}`)
      await expectFinalFailure(app, page, text)
    })
  }

  test('when DingTalk never answers, the wait ends after three minutes', async ({ app, page }) => {
    await useDouble(app, { isDingTalkSilent: true })
    await page.clock.install()
    await Promise.all([page.waitForResponse(/app_version/), app.open(`${ENTRY}?corpId=ding1`)])
    await page.clock.runFor('02:50')
    await expect(app.toast).toBeEmpty()
    await expect(async () => {
      await page.clock.runFor(1000)
      expect(await app.toast.textContent()).toBe('超时')
    }).toPass({ intervals: [0] })
    await expectFinalFailure(app, page, '超时')
  })

  test('an unknown account is asked for a number, takes its time, and ends on the main page', async ({
    app,
    page,
  }) => {
    await useDouble(app, { dingTalkLoginCode: 'stranger' })
    await page.clock.install()
    await Promise.all([page.waitForResponse(/app_version/), app.open(`${ENTRY}?corpId=ding1`)])
    await app.field('姓名').fill('钱多多')
    await page.clock.runFor('04:00')
    await app.field('手机号码').fill('13900000001')
    await app.fillSmsCode('13900000001')
    for (const input of await app.screen.getByLabel('登录密码').all()) await input.fill('First1234')
    await app.tap('绑定')
    await expect(app.heading('钱多多')).toBeVisible()
    expect(await app.deviceCalls('quitPage')).toEqual([])
  })

  test('an unknown account that is not to be bound leaves the micro-app', async ({ app }) => {
    await useDouble(app, { dingTalkLoginCode: 'stranger' })
    await app.open(`${ENTRY}?corpId=ding1`)
    await app.tap('返回')
    await expect.poll(() => app.deviceCalls('quitPage')).toHaveLength(1)
  })
})
