import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, openDevTools, test } from './fixtures.ts'

test.use({ build: 'developer' })

const START = '#/pages/developer/index'

test("the browser's Back closes one thing at a time, Forward nothing, and pages below keep their state", async ({
  app,
  os,
  page,
}) => {
  await app.open(START)
  await app.tap('页面栈')
  await app.field('备注').fill('三层顶板')
  await app.tap('下一页')
  await app.tap('对话框')
  await expect(app.dialog).toBeVisible()
  await (os === 'ios' ? app.tap('取消') : app.goBack())
  await expect(page.getByRole('log')).toHaveText('show first, hide, show dialog')
  await app.goBack()
  await expect(app.field('备注')).toHaveValue('三层顶板')

  await page.goForward()
  await expect(app.heading('第1页')).toBeVisible()
  await app.tap('返回')

  for (const [opener, content] of [
    ['右侧面板', '从右侧滑入的内容'],
    ['说明框', '我知道了'],
    ['操作菜单', '从相册选择'],
  ] as const) {
    await app.tap(opener)
    await expect(page.getByText(content)).toBeVisible()
    await app.goBack()
    await expect(page.getByText(content)).toBeHidden()
    await expect(app.heading('开发者')).toBeVisible()
  }
})

test('a double tap opens one page, and closes one', async ({ app, page }) => {
  await app.open(START)
  await app.tap('页面栈')
  await app.button('下一页').dblclick({ delay: 60 })
  await expect(app.heading('第2页')).toBeVisible()

  await app.tap('下一页')
  await expect(app.heading('第3页')).toBeVisible()
  const box = await app.button('返回').boundingBox()
  // Sent together, so that a busy machine cannot stretch them into two separate taps.
  await Promise.all([1, 2].map(() => page.touchscreen.tap((box?.x ?? 0) + 10, (box?.y ?? 0) + 10)))
  await expect(app.heading('第2页')).toBeVisible()
})

test('a reload keeps the stack but for the page that owed an answer', async ({ app, page }) => {
  await app.open(START)
  for (const move of ['页面栈', '下一页', '提问']) await app.tap(move)
  await expect(app.heading('第3页')).toBeVisible()
  await app.reload()
  await expect(app.heading('第2页')).toBeVisible()
  await app.tap('返回')
  await expect(page.getByRole('log')).toHaveText('show first')
  await app.tap('返回')
  await expect(app.heading('开发者')).toBeVisible()
})

test('through random moves each Back closes one page', async ({ app, page }) => {
  await app.open(START)
  await app.tap('页面栈')
  await app.tap('重新开始')
  let depths = [1]
  let seed = 20261226
  for (let step = 0; step < 80; step++) {
    const top = depths.at(-1) ?? 0
    const deeper = {
      下一页: [...depths, top + 1],
      提问: [...depths, top + 1],
      替换: [...depths.slice(0, -1), top + 1],
    }
    const shallower = { Back: depths.slice(0, -1), 返回: depths.slice(0, -1) }
    const far = { 后退两页: depths.slice(0, -2), 重新开始: [1] }
    const moves = Object.entries({
      ...deeper,
      ...(depths.length > 1 && shallower),
      ...(depths.length > 2 && far),
    })
    seed = (seed * 48271) % 2147483647
    const [move = '', next = []] = moves[seed % moves.length] ?? []

    await (move === 'Back' ? app.goBack() : app.tap(move))
    depths = next
    await expect(app.heading(`第${depths.at(-1) ?? 0}页`)).toBeVisible()
    await expect(page.locator('[data-page]')).toHaveCount(depths.length)
  }
})

test('a Back that passes over the entry of the last tap closes one page', async ({ app, page }) => {
  await app.open(START)
  for (const move of ['页面栈', '下一页', '下一页']) await app.tap(move)
  await expect(app.heading('第3页')).toBeVisible()
  await page.evaluate(() => history.go(-2))
  await expect(app.heading('第2页')).toBeVisible()
})

test('on a slow phone, a Back right after a tap closes one page, and so does the next Back', async ({
  app,
  page,
  browserName,
}) => {
  test.skip(browserName !== 'chromium', 'No other browser skips entries of the history')
  const devTools = await openDevTools(page)
  // The browser's own Back. Unlike Playwright's, it skips what was written without a touch, for which a question to the page counts.
  const pressBack = () =>
    devTools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', button: 'back', x: 0, y: 0 })
  await app.open(START)
  for (const move of ['页面栈', '下一页', '下一页']) await app.tap(move)
  await expect(app.heading('第3页')).toBeVisible()
  const { x = 0, y = 0 } = (await app.button('下一页').boundingBox()) ?? {}
  await page.evaluate(() => {
    window.requestAnimationFrame = (paint) => {
      addEventListener('popstate', () => paint(0), { once: true })
      return 0
    }
  })
  // Sooner, the app would take this for the second half of a double tap.
  await page.waitForTimeout(300)
  await page.touchscreen.tap(x + 9, y + 9)
  await pressBack()
  await page.waitForTimeout(300)
  await pressBack()
  await expect(app.heading('第2页')).toBeVisible()
})

test('Back asks before it drops what was typed, however often it is pressed', async ({ app, page }) => {
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.openApplication('采购申请')
  await app.field('采购事由').fill('地库垫层')
  // No touch in between: the browser lets the app write no entries for these Backs.
  for (let press = 0; press < 6; press++) {
    await expect.poll(() => page.evaluate(() => history.state as unknown)).not.toMatchObject({ backsLeft: 0 })
    await app.goBack()
    await expect(app.dialog).toHaveCount(press % 2 ? 0 : 1)
  }
  await expect(app.field('采购事由')).toHaveValue('地库垫层')
})

test('a page that throws while it is built is closed', async ({ app, errors }) => {
  await app.open(START)
  await app.tap('出错的页面')
  await expect(app.toast).toHaveText('页面打开失败')
  await expect(app.heading('开发者')).toBeVisible()
  expect(errors.splice(0)).toEqual(['This page fails on purpose'])
})

/** Aborts the requests for a file until the function that it gives is called. */
async function loseFile(page: Page, file: string) {
  let isDown = true
  // Plays an older Chromium, which never asks for a lost script again.
  await page.addInitScript(() => {
    const userAgent = navigator.userAgent.replace(/Chrome\/\d+/, 'Chrome/119')
    Object.defineProperty(navigator, 'userAgent', { value: userAgent })
  })
  const isChromium = page.context().browser()?.browserType().name() === 'chromium'
  let isScriptLost = false
  await page.route(file, (route) => {
    const isScript = route.request().resourceType() === 'script'
    isScriptLost ||= isChromium && isScript && isDown
    return isDown || (isScript && isScriptLost) ? route.abort() : route.continue()
  })
  return () => void (isDown = false)
}

for (const way of ['重试', '重新加载应用']) {
  test(`a page whose file could not be fetched opens later: ${way}`, async ({ app, page }) => {
    const findFile = await loseFile(page, '**/step-*.js')
    await app.open(START)
    await app.tap('页面栈')
    await app.tap('重试')
    await expect(app.button('重新加载应用')).toBeVisible()
    findFile()
    await app.tap(way)
    await expect(page.getByRole('log')).toHaveText('show first')
  })
}

test('a tab whose file was lost while the app started opens later', async ({ app, page }) => {
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.tab('工作台').click()
  const applications = app.screen.getByRole('region', { name: '全部应用' })
  await expect(applications).toBeVisible()
  const findFile = await loseFile(page, '**/tabs-*.js')
  // On a slow network, the user's data come before the main page.
  const user = page.waitForResponse('**/api/user/info')
  await page.route('**/main-page-*.js', async (route) => {
    await (await user).finished()
    await route.continue()
  })
  await app.reload()
  await expect(app.button('重试')).toBeVisible()
  findFile()
  await app.tap('重试')
  await expect(applications).toBeVisible()
})

test('a list grows as it is scrolled, asks again for a failed page, and keeps its place under a page', async ({
  app,
  page,
  server,
}) => {
  const LISTS = '/api/company/lists'
  // Low enough for the first page not to end within reach of the bottom.
  await page.setViewportSize({ width: 390, height: 600 })
  for (let number = 1; number <= 23; number++) {
    server.world.companies.push({
      id: `9${number}`,
      name: `第${number}工程有限公司`,
      logo: '',
      address: '杭州',
      isIncomplete: false,
    })
  }
  await app.storeSession(DEMO_PEOPLE.master)
  await app.open(START)
  await app.tap('分页列表')
  await expect(page.getByRole('article')).toHaveCount(10)

  server.spoil(LISTS, { drop: true })
  await app.heading('第8工程有限公司').scrollIntoViewIfNeeded()
  await app.tap('确认')
  await page.getByText('加载失败，点击重试').click()
  await app.heading('第18工程有限公司').scrollIntoViewIfNeeded()
  await page.getByText('- 加载完毕 -').scrollIntoViewIfNeeded()
  await expect(page.getByRole('article')).toHaveCount(25)
  const pages = server.requests(LISTS).map(({ fields }) => (fields as { page: string }).page)
  expect(pages.join('')).toBe('1223')

  await app.tap('筛选')
  await page.getByRole('searchbox').fill('没有这家')
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.tap('取消')
  await expect(app.heading('第23工程有限公司')).toBeInViewport()
})

test('a keyboard opens a pop-up, stays within it, and leaves it for where it was', async ({ app, page }) => {
  await app.open(START)
  for (const [opener, dialog] of [
    ['输入框', app.dialog],
    ['对话框', app.dialog],
    ['操作菜单', page.getByRole('dialog', { name: '请选择' })],
  ] as const) {
    await app.button(opener).press('Enter')
    await expect(dialog).toBeFocused()
    for (const key of ['Tab', 'Tab', 'Shift+Tab']) {
      await page.keyboard.press(key)
      await expect(dialog.locator(':focus')).toHaveCount(1)
    }
    await page.keyboard.press('Escape')
    await expect(dialog).toBeHidden()
    await expect(app.button(opener)).toBeFocused()
  }
})

/** Android's shrinks the window. An iPhone shows less of the page, and moves it by some px. */
const KEYBOARDS = {
  android: async (page: Page, height: number) => {
    await page.setViewportSize({ width: 390, height })
    // A busy machine tells the page of it late.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))))
    return 0
  },
  ios: (page: Page, height: number) =>
    page.evaluate((value) => {
      const view = window.visualViewport
      const moved = 150
      Object.defineProperties(view, {
        height: { value, configurable: true },
        pageTop: { value: moved, configurable: true },
      })
      view?.dispatchEvent(new Event('resize'))
      return moved
    }, height),
}

for (const [os, openKeyboard] of Object.entries(KEYBOARDS)) {
  test(`what is typed into stays in sight above the keyboard, and nothing else moves: ${os}`, async ({
    app,
    page,
  }) => {
    const placeOf = async (name: string) => (await app.field(name).boundingBox())?.y ?? NaN
    // Many have turned off their phone's animations.
    await page.emulateMedia({ reducedMotion: 'reduce' })
    await app.open(START)
    await app.tap('表单行')
    await app.field('姓名').tap()
    const before = await placeOf('姓名')
    const moved = await openKeyboard(page, 600)
    expect(await placeOf('姓名')).toBe(before + moved)

    // Just above the bar at the lower edge.
    await app.field('发票抬头').evaluate((input) => input.scrollIntoView({ block: 'end' }))
    await app.field('发票抬头').tap()
    expect(await placeOf('发票抬头')).toBeGreaterThan(moved + 400)
    await openKeyboard(page, 400)
    expect(await placeOf('发票抬头')).toBeGreaterThan(moved + 44)
    expect(await placeOf('发票抬头')).toBeLessThan(moved + 300)
  })
}

test.describe('on a phone that is held sideways', () => {
  test.use({ viewport: { width: 844, height: 390 } })

  test('pages take its whole width, and in a wide window only those that turn themselves', async ({
    app,
    page,
  }) => {
    await app.open(START)
    const width = () => page.getByRole('banner').evaluate((header) => header.clientWidth)
    expect(await width()).toBe(844)
    await page.setViewportSize({ width: 1280, height: 800 })
    expect(await width()).toBe(500)
    await app.tap('横屏页头')
    expect(await width()).toBe(1280)
    await app.tap('列表页头')
    expect(await width()).toBe(500)
  })

  test('nothing changes its size when the keyboard of an unfolded phone opens', async ({ app, page }) => {
    await page.setViewportSize({ width: 720, height: 800 })
    await app.open(START)
    const height = () => page.getByRole('banner').evaluate((header) => header.clientHeight)
    const before = await height()
    await page.setViewportSize({ width: 720, height: 450 })
    expect(await height()).toBe(before)
  })
})

test.describe('in a wide window, with a mouse', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false })

  test('a list stays in the column and can be pulled down, also when the refresh fails', async ({
    app,
    page,
    server,
  }) => {
    await app.storeSession(DEMO_PEOPLE.master)
    await app.open(START)
    await app.tap('分页列表')
    await page.getByRole('article').first().hover()
    expect(await page.getByRole('banner').boundingBox()).toMatchObject({ x: 390, width: 500 })

    server.spoil('/api/company/lists', { garble: true })
    await page.mouse.down()
    await page.mouse.move(640, 500, { steps: 8 })
    await page.mouse.up()
    await app.tap('确认')
    await expect(app.screen.getByText('加载中')).toBeHidden()
    await expect(page.getByRole('article')).toHaveCount(2)
  })
})
