import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, DINGTALK, expect, swipe, test, type App } from './fixtures.ts'
import { drawPicture, lookAt } from './pictures.ts'

test.use({ build: 'developer' })

const log = (page: Page) => page.getByRole('log').getByRole('listitem')
const row = (page: Page, title: string) => page.getByRole('button', { name: `${title}：` })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })
const tapIn = (page: Page, name: string, button: string) =>
  sheet(page, name).getByRole('button', { name: button, exact: true }).click()

test('cancelling the filter restores it, confirming shows chips, and a chip takes one condition', async ({
  app,
  page,
}) => {
  const chips = page.getByRole('group', { name: '筛选条件' }).getByRole('button')
  await page.clock.setSystemTime('2024-03-05T10:00:00+08:00')
  await app.open('#/pages/developer/filter')
  await app.tap('搜索')
  for (const option of ['报销', '采购', '普通']) await app.tap(option)
  await row(page, '终止时间').click()
  await tapIn(page, '选择日期', '确定')
  await row(page, '起始时间').click()
  await tapIn(page, '选择日期', '06日')
  await tapIn(page, '选择日期', '确定')
  await expect(app.toast).toHaveText('起始时间不能大于终止时间')
  await page.getByRole('textbox', { name: '发起人' }).fill('赵')
  await tapIn(page, '筛选', '确定')
  await expect(chips).toHaveText(['采购', '报销', '普通', '赵', '2024-3-5 之前'])

  await app.tap('搜索')
  await app.tap('合同')
  await page.getByRole('textbox', { name: '发起人' }).fill('钱')
  await app.goBack()
  await expect(sheet(page, '筛选')).toBeHidden()
  await app.tap('移除2024-3-5 之前')
  await app.button('移除采购').dblclick()
  await expect(log(page).last()).toHaveText('{"kind":[1],"urgent":0,"sender":"赵"}')
  await expect(log(page)).toHaveCount(3)

  await app.tap('搜索')
  await expect(app.button('合同')).toHaveAttribute('aria-pressed', 'false')
  await expect(page.getByRole('textbox', { name: '发起人' })).toHaveValue('赵')
})

test('text that is still being typed is there for a save', async ({ app, page }) => {
  await app.open('#/pages/developer/form')
  for (const [field, text] of Object.entries({ 姓名: '赵铁柱', 补卡理由: '忘记打卡' })) {
    await app.field(field).fill(text)
    // As on iOS, the tap does not move the focus.
    await app.button('保存').dispatchEvent('click')
  }
  await expect(log(page)).toHaveText(['save 赵铁柱', 'reason 忘记打卡', 'save 赵铁柱'])
})

test('a date row forgets what was cancelled, and can be cleared', async ({ page, app }) => {
  await app.open('#/pages/developer/form')
  await row(page, '生日').dblclick()
  await tapIn(page, '选择日期', '1989年')
  await app.goBack()
  await expect(sheet(page, '选择日期')).toBeHidden()
  await row(page, '生日').click()
  await tapIn(page, '选择日期', '02月')
  await sheet(page, '选择日期').getByRole('button', { name: '确定' }).dblclick()
  await expect(row(page, '生日')).toHaveText('1988-02-29')
  await row(page, '补卡时间').click()
  await tapIn(page, '选择时间', '清空')
  await expect(row(page, '补卡时间')).toHaveText('未设置')
})

test('a tap on the title of a row reaches its control', async ({ page, app }) => {
  const title = (text: string | RegExp) => app.screen.getByText(text, { exact: true })
  await app.open('#/pages/developer/form')
  await expect(title('开票金额')).toBeVisible()
  await app.touch(title('开票金额'))
  await expect(app.field('开票金额')).toBeFocused()
  await app.touch(title('性别'))
  await tapIn(page, '性别', '男')
  await tapIn(page, '性别', '确定')
  await app.touch(title('负责人'))
  const isOutside = page.getByRole('switch')
  await app.touch(title(/项目部$/).last())
  await expect(isOutside).not.toBeChecked()
  await app.touch(isOutside)
  await expect(isOutside).toBeChecked()
  await app.touch(title('选择'))
  const chooser = page.waitForEvent('filechooser')
  await app.touch(title('头像'))
  await (await chooser).setFiles(await drawPicture(page, 'me.jpg', { width: 400, height: 300 }))

  await expect(log(page)).toHaveText(['choose', 'picture me.jpg'])
  for (const name of ['性别：男', '负责人：林晓雯']) await expect(app.button(name)).toBeVisible()
  const avatar = (await row(page, '头像').locator('img').getAttribute('src')) ?? ''
  expect(await lookAt(page, avatar)).toMatchObject({ width: 100, height: 100 })
})

test('a swiped row keeps its button until a tap anywhere else, which does nothing more', async ({
  app,
  page,
}) => {
  await app.open('#/pages/developer/tabs')
  await swipe(page, app.button('待办'), -40)
  await app.button('待办').tap()
  await swipe(page, app.button('待办'), -100)
  await app.button('已办').tap()
  await swipe(page, app.button('待办'), -100)
  await app.button('删除待办').tap()
  await swipe(page, app.button('待办'), 60)
  await app.button('待办').tap()
  await expect(log(page)).toHaveText(['待办', 'delete 待办', '待办'])
  await expect(app.tab('栏目')).toHaveAttribute('aria-selected', 'true')
  await swipe(page, page.getByRole('search'), -150)
  await expect(app.tab('empty-common')).toHaveAttribute('aria-selected', 'true')
})

test('the tab that was tapped last stays, however busy the phone still is with those before', async ({
  app,
  page,
}) => {
  await app.open('#/pages/developer/tabs')
  await expect(app.tab('栏目')).toHaveAttribute('aria-selected', 'true')
  const tapAll = (tabs: number[]) =>
    page
      .getByRole('tablist')
      .first()
      .evaluate(async ({ children }, indexes) => {
        for (const index of indexes) {
          ;(children[index] as HTMLElement).click()
          await new Promise((resolve) => setTimeout(resolve))
        }
        for (let frame = 0; frame < 6; frame++) await new Promise(requestAnimationFrame)
      }, tabs)
  await tapAll([1, 0])
  await expect(app.tab('栏目')).toHaveAttribute('aria-selected', 'true')
  await tapAll([1, 2, 1])
  await expect(app.tab('empty-common')).toHaveAttribute('aria-selected', 'true')
})

test('a region goes to the row that asked; the large parts are fetched only when used', async ({
  page,
  app,
}) => {
  const fetched = new Set<string>()
  page.on('request', (request) => fetched.add(request.url()))
  const largeParts = () => [...fetched].filter((url) => /(RegionSheet|cropper|oss-sdk).*\.js/.test(url))
  await app.storeSession(DEMO_PEOPLE.foreman)
  // The charts are the last file that is fetched ahead. On a busy machine, this takes its time.
  const last = page.waitForResponse(/charts.*\.js/, { timeout: 45_000 })
  await Promise.all([last, app.open('#/pages/developer/form')])
  expect(largeParts()).toEqual([])

  await row(page, '所在地区').click()
  await expect(app.button('余杭区')).toBeInViewport()
  await tapIn(page, '请选择地址', '苏州市')
  await tapIn(page, '请选择地址', '关闭')
  await expect(sheet(page, '请选择地址')).toBeHidden()

  await row(page, '项目地区').click()
  await sheet(page, '请选择地址').getByText('Z', { exact: true }).first().click()
  await expect(app.button('浙江省')).toBeInViewport()
  await app.button('浙江省').dblclick()
  for (const name of ['宁波市', '北仑区']) await tapIn(page, '请选择地址', name)
  await expect(row(page, '项目地区')).toHaveText('浙江省-宁波市-北仑区')
  await expect(row(page, '所在地区')).toHaveText('浙江省-杭州市-余杭区')
  expect(largeParts()).toHaveLength(1)
})

test('the guide passes over a missing element, and shows once', async ({ app, page, server }) => {
  await app.storeSession(DEMO_PEOPLE.foreman)
  server.world.guideLogs = []
  await app.open('#/pages/developer/guide')
  for (const button of ['下一步', '上一步']) await app.tap(button)
  await expect(sheet(page, '使用引导')).toContainText('扫码登录电脑端')
  for (const button of ['下一步', '下一步']) await app.tap(button)
  await expect(app.heading('最后一块')).toBeInViewport()
  await app.tap('完成')
  await expect
    .poll(() => server.world.guideLogs.filter(({ guide_name }) => guide_name === 'mainProject'))
    .toHaveLength(1)

  server.world.guideLogs = []
  const asked = page.waitForResponse(/getRecord/)
  await app.reload()
  await (await asked).finished()
  await app.tap('邀请成员加入')
  await expect(sheet(page, '使用引导')).toBeHidden()
})

test.describe('inside DingTalk', () => {
  test.use({ userAgent: DINGTALK })

  test('a menu has no password row, and a nickname is no markup', async ({ app }) => {
    await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
    await app.open('#/pages/developer/rows')
    await expect(app.screen.getByText('<b>老赵</b>')).toBeVisible()
    await expect(app.screen.getByText('密码')).toHaveCount(0)
  })
})

test.describe('in a wide window, with a mouse', () => {
  test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false })

  async function drag(page: Page, from: { x: number; y: number }, to: { x: number; y: number }) {
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 8 })
    await page.mouse.up()
  }

  /** The mouse gets a finger's gestures soon after the start. */
  async function openWithGestures(page: Page, app: App, address: string) {
    await app.storeSession(DEMO_PEOPLE.foreman)
    await app.open(address)
    await page.waitForFunction(() => 'createTouch' in document)
  }

  test('a floating button is dragged without being pressed', async ({ app, page }) => {
    await openWithGestures(page, app, '#/pages/developer/filter')
    const { x = 0, y = 0 } = (await app.button('刷新').boundingBox()) ?? {}
    await drag(page, { x: x + 30, y: y + 30 }, { x: x + 30, y: 300 })
    expect((await app.button('刷新').boundingBox())?.y).toBe(278)
    await app.tap('刷新')
    await expect(log(page)).toHaveText(['refresh'])
  })

  test("the mouse's wheel turns a date, and a right click leaves a picture open for the browser's menu", async ({
    app,
    page,
  }) => {
    await openWithGestures(page, app, '#/pages/developer/form')
    await row(page, '生日').click()
    await page.getByRole('button', { name: '1988年' }).hover()
    for (const notch of [100, 100, -100]) await page.mouse.wheel(0, notch)
    await tapIn(page, '选择日期', '确定')
    await expect(row(page, '生日')).toHaveText('1989-01-31')

    await app.startAs(DEMO_PEOPLE.master)
    await app.openApplication('通知公告')
    await app.row('年终安全大检查').first().click()
    await app.screen.getByRole('img').click()
    const picture = page.getByRole('dialog', { name: '图片预览' }).getByRole('img')
    await picture.click({ button: 'right' })
    // As a second tap, it would magnify the picture.
    await picture.click()
    await expect(picture).toBeHidden()
  })

  test('a drop-down list opens under its bar, and a drag selects text while its view stays', async ({
    app,
    page,
  }) => {
    await openWithGestures(page, app, '#/pages/developer/tabs')
    for (const title of ['全部楼栋', '2号楼']) {
      await app.tap(title)
      await page.getByRole('menuitemradio', { name: '2号楼' }).click()
    }
    await expect(log(page)).toHaveText(['change 1'])

    await expect(page.getByRole('menuitemradio')).toHaveCount(0)
    const { x = 0, y = 0, width = 0, height = 0 } = (await app.heading('标签栏').boundingBox()) ?? {}
    await drag(page, { x: x + width, y: y + height / 2 }, { x, y: y + height / 2 })
    expect(await page.evaluate(() => String(getSelection()))).toBe('标签栏')
    await app.tab('栏目').press('ArrowRight')
    await expect(page.getByRole('tabpanel', { name: 'empty-common' })).toBeInViewport()
    await app.tab('empty-common').press('ArrowRight')
    await expect(app.tab('no-report')).toBeFocused()
    await expect(page.getByRole('tabpanel', { name: 'no-report' })).toBeInViewport()
    await app.tab('no-report').press('ArrowLeft')
    await expect(page.getByRole('tabpanel', { name: 'empty-common' })).toBeInViewport()
  })
})
