// Each test gets a server with a world of its own, and an `app` that is used as a person would use it.
import {
  test as base,
  expect,
  type CDPSession,
  type Locator,
  type Page,
  type TestInfo,
} from '@playwright/test'
import type { Settings } from '@/shell/settings'
import type {} from '@/device/double'
import { issueToken } from '../service/areas/accounts/signIn.ts'
import { LOOSENESSES, type Looseness } from '../service/loose.ts'
import { DEMO_PASSWORD } from '../service/people.ts'
import { startTestServer, type TestServer } from '../service/testServer.ts'
import { playPhone, type PhoneOs, type PlayedPhone } from './playedPhone.ts'

export { DEMO_PASSWORD, DEMO_PEOPLE } from '../service/people.ts'
export { expect }

export const DINGTALK = 'Mozilla/5.0 (Linux; Android 13) Chrome/100.0.4896.58 Mobile AliApp(DingTalk/8.0.0)'

function driveApp(page: Page, server: TestServer) {
  /** The top page. Those below are still in the document. */
  const screen = page.locator('[data-page]:not([inert])')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const tab = (name: string | RegExp) => page.getByRole('tab', { name, exact: true })
  /** An input, not the part of the page that is named after it. */
  const field = (name: string) => screen.getByLabel(name, { exact: true }).and(page.locator(':not(section)'))

  /** The app writes its history right after a page has been painted. A test would go back or reload before that, but no thumb. */
  const untilWritten = () =>
    page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))))

  return {
    screen,
    button,
    field,
    tab,
    /** A button by some of its words. */
    row: (text: string | RegExp) => page.getByRole('button', { name: text }),
    /** What is ticked, such as a colleague or a department, by some of its words. */
    checkbox: (text: string | RegExp) => page.getByRole('checkbox', { name: text }),
    dialog: page.getByRole('alertdialog'),
    toast: page.getByRole('status'),
    heading: (name: string) => page.getByRole('heading', { name, exact: true }),
    tap: (name: string) => button(name).click(),

    /** With a finger, whose tap on what has only just come up does not count. */
    async touch(target: Locator) {
      await page.waitForTimeout(300)
      await target.tap()
    },

    /** Starts the app anew, as a link from outside does. */
    async open(address = '') {
      await page.goto('about:blank')
      await page.goto(server.url + address)
    },

    /** The browser's Back. */
    goBack: () => untilWritten().then(() => page.goBack()),

    reload: () => untilWritten().then(() => page.reload()),

    /**
     * Locks the phone and unlocks it. The same happens to the app when the user turns to another one. A `pause` between them needs
     * an installed clock.
     */
    async lockAndUnlock(pause = 0) {
      for (const isHidden of [true, false]) {
        await page.evaluate((value) => {
          Object.defineProperty(document, 'hidden', { configurable: true, value })
          document.dispatchEvent(new Event('visibilitychange'))
        }, isHidden)
        if (isHidden && pause) await page.clock.fastForward(pause)
      }
    },

    /** The main page shows, and its me tab names this person. */
    async expectSignedIn({ username }: { username: string }) {
      await tab('我的').click()
      await expect(page.getByRole('heading', { name: username, exact: true })).toBeVisible()
    },

    /** Signed in, with the socket open and nothing left to wait for. */
    async startAs(person: { id: string; phone: string }) {
      const before = new Set(server.world.sockets)
      await this.storeSession(person)
      await this.open()
      await expect.poll(() => [...server.world.sockets].some((socket) => !before.has(socket))).toBe(true)
      await expect(page.getByRole('progressbar')).toHaveCount(0)
    },

    /** By its tile on the workbench. */
    async openApplication(name: string) {
      await tab('工作台').click()
      await screen.getByRole('region', { name: '全部应用' }).getByRole('button', { name }).click()
      await expect(screen).not.toHaveAttribute('data-page', 'pages/index')
    },

    /** By its row in the menus of 我的. */
    async openFromMe(name: string) {
      await tab('我的').click()
      await this.row(name).click()
      await expect(screen).not.toHaveAttribute('data-page', 'pages/index')
    },

    /** Opens an application, and there the list of all records. */
    async openRecords(name: string) {
      await this.openApplication(name)
      await tab('全部申请').click()
    },

    /** Lets the clock run until the app asks or tells something. It has to be installed. */
    async waitForDialog() {
      await expect(async () => {
        await page.clock.fastForward(5000)
        await expect(this.dialog).toBeVisible({ timeout: 100 })
      }).toPass()
    },

    /** Confirms the dialog that says this. */
    async confirm(text: string) {
      const dialog = page.getByRole('alertdialog').filter({ hasText: text })
      await dialog.getByRole('button', { name: '确认', exact: true }).click()
      await expect(dialog).toBeHidden()
    },

    expectPage: (path: string) => expect(screen).toHaveAttribute('data-page', `pages/${path}`),

    /** Taps what opens the device's file chooser, and chooses a picture. */
    async choosePicture(opener: string, buffer: Buffer, mimeType = 'image/gif') {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(opener).click()])
      await chooser.setFiles({ name: `picture.${mimeType.slice('image/'.length)}`, mimeType, buffer })
    },

    /** Chooses on the wheels that the button opens, one entry for each column: "2024年", "03月", "05日". */
    async turnTo(opener: string | Locator, ...entries: string[]) {
      await (typeof opener === 'string' ? screen.getByRole('button', { name: opener }) : opener).click()
      const sheet = page.getByRole('dialog').last()
      // It may stand far above or below what shows.
      for (const entry of entries)
        await sheet.getByRole('button', { name: entry, exact: true }).dispatchEvent('click')
      await expect(sheet.locator('[aria-live]')).toHaveText(entries.join(''))
      await sheet.getByRole('button', { name: '确定' }).click()
      await expect(sheet).toBeHidden()
    },

    /** Chooses in the sheet that the row opens: a province with what lies in it, or a city that it proposes. */
    async chooseRegion(opener: string | Locator, ...names: string[]) {
      await (typeof opener === 'string' ? this.row(opener) : opener).click()
      const sheet = page.getByRole('dialog')
      // What it proposes stands above the others, and may be among them again.
      for (const name of names) await sheet.getByRole('button', { name, exact: true }).last().click()
      await expect(sheet).toBeHidden()
    },

    async fillLogin({ phone }: { phone: string }, password = DEMO_PASSWORD) {
      await field('手机号码').fill(phone)
      await field('密码').fill(password)
      await page.getByRole('checkbox', { name: '我已阅读并同意' }).check()
    },

    /** Asks for an SMS code for the number that has been typed, and types it. */
    async fillSmsCode(phone: string) {
      await button('获取验证码').click()
      await expect(screen.getByText('后再次获得')).toBeVisible()
      await field('验证码').fill(server.world.smsCodes.get(phone)?.code ?? '')
    },

    /** Leaves the device as an earlier sign-in would have. */
    async storeSession({ id, phone }: { id: string; phone: string }) {
      const record = issueToken(server.world, id)
      const stored = { token: { ...record, newDate: Date.now() + record.expires }, user_info: { id, phone } }
      await page.goto(`${server.url}settings.js`)
      await page.evaluate((values) => {
        for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
      }, stored)
    },

    /** An undefined one is taken out. */
    async useSettings(changes: Partial<Settings>) {
      await page.route('**/settings.js', async (route) => {
        const original = await (await route.fetch()).text()
        const text = JSON.stringify(changes, (_, value: unknown) => value ?? null)
        const body = `${original};Object.assign(window.quenvoroSettings, ${text})`
        await route.fulfill({ contentType: 'text/javascript', body })
      })
    },

    /** The arguments of each call that the device double got under this name. */
    deviceCalls: (name: string) =>
      page.evaluate(
        (wanted) => window.deviceDouble?.calls.filter((call) => call.name === wanted).map(({ args }) => args),
        name,
      ),
  }
}

/** Plays fingers and input methods, which Playwright does in Chromium alone. */
export async function openDevTools(page: Page): Promise<CDPSession> {
  const devTools = await page
    .context()
    .newCDPSession(page)
    .catch(() => undefined)
  if (!devTools) test.skip(true, 'Playwright cannot play this here')
  return devTools as CDPSession
}

/** Moves a finger from an element, by so many px sideways and down. */
export async function swipe(page: Page, element: Locator, right: number, down = 0): Promise<void> {
  // Unlike a click, a finger does not wait until no mask or fading pop-up covers the element.
  await expect(page.locator('.mask, .leaving')).toHaveCount(0)
  await element.scrollIntoViewIfNeeded()
  const { x = 0, y = 0, width = 0, height = 0 } = (await element.boundingBox()) ?? {}
  const devTools = await openDevTools(page)
  const touch = (type: 'touchStart' | 'touchMove', part: number) =>
    devTools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [{ x: x + width / 2 + right * part, y: y + height / 2 + down * part }],
    })
  await touch('touchStart', 0)
  for (let step = 1; step <= 5; step++) await touch('touchMove', step / 5)
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await devTools.detach()
}

export type App = ReturnType<typeof driveApp>

/** PHONE=android or PHONE=ios runs the tests of all hosts on such a phone. */
const PHONE = process.env.PHONE as PhoneOs | undefined

/** Where Android asks whether a form gets a photo or a file, the tests of all hosts bring files. */
async function keepTakingFiles(page: Page): Promise<never> {
  const sheet = page.getByRole('dialog', { name: '请选择' })
  for (;;) await sheet.getByRole('button', { name: '选择文件' }).click({ timeout: 0 })
}

function startOn(page: Page, os?: PhoneOs): Promise<PlayedPhone> {
  if (PHONE === 'android') keepTakingFiles(page).catch(() => undefined)
  return playPhone(page, os)
}

/** How loosely the server of all tests writes, or with which looseness alone: ANSWERS=tidy, loose, nulls… */
const ANSWERS = process.env.ANSWERS

const STYLES: Partial<Record<string, readonly Looseness[]>> = {
  tidy: [],
  loose: LOOSENESSES,
  ...Object.fromEntries(LOOSENESSES.map((looseness) => [looseness, [looseness]])),
}

/** Every second test plays loose, and always the same ones. */
function styleOf({ titlePath }: TestInfo): string {
  const sum = Buffer.from(titlePath.join(' ')).reduce((total, byte) => total + byte, 0)
  return sum % 2 ? 'loose' : 'tidy'
}

interface Fixtures {
  /** "developer" is the production build plus the developers' pages. */
  build: 'production' | 'developer'
  /** Plays a phone with the app installed. */
  os: PhoneOs | undefined
  phone: PlayedPhone
  server: TestServer
  /** Uncaught errors. A test that leaves any in here fails. */
  errors: string[]
  app: App
  /** The same service on another phone. */
  otherApp: App
  /** The same browser, with the same storage. */
  otherTab: App
}

export const test = base.extend<Fixtures>({
  build: ['production', { option: true }],

  os: [PHONE, { option: true }],
  phone: [({ page, os }, use) => startOn(page, os).then(use), { auto: true }],

  async server({ build, os }, use, testInfo) {
    const folder = build === 'production' ? 'dist' : '.cache/developer'
    const name = ANSWERS ?? styleOf(testInfo)
    const style = STYLES[name]
    if (!style) throw new Error(`ANSWERS is one of ${Object.keys(STYLES).join(', ')}.`)
    // A report of a failure shows it.
    await testInfo.attach('ANSWERS', { body: name, contentType: 'text/plain' })
    const server = await startTestServer(folder, os && 'localhost', style)
    await use(server)
    server.close()
  },

  errors: [
    async ({ page }, use) => {
      const errors: string[] = []
      page.on('pageerror', (error) => errors.push(error.message))
      await use(errors)
      expect(errors).toEqual([])
    },
    { auto: true },
  ],

  app: ({ page, server }, use) => use(driveApp(page, server)),

  async otherTab({ page, os, server, errors }, use) {
    const tab = await page.context().newPage()
    await startOn(tab, os)
    tab.on('pageerror', (error) => errors.push(error.message))
    await use(driveApp(tab, server))
  },

  async otherApp({ browser, os, server, errors }, use) {
    const page = await browser.newPage()
    await startOn(page, os)
    page.on('pageerror', (error) => errors.push(error.message))
    await use(driveApp(page, server))
    await page.close()
  },
})
