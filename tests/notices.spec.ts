import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, openDevTools, test, type App } from './fixtures.ts'
import { drawPicture } from './pictures.ts'

const { manager, foreman } = DEMO_PEOPLE
const SAVE = '/application/notice/save'
const OLD = '报销单据提交时间调整'

const editor = (page: Page) => page.getByRole('textbox', { name: '公告内容' })

/** As a Chinese keyboard types a word: its letters stand there until they are replaced. */
async function compose(page: Page, letters: string, word: string) {
  const devTools = await openDevTools(page)
  const [selectionStart, selectionEnd] = [letters.length, letters.length]
  await devTools.send('Input.imeSetComposition', { text: letters, selectionStart, selectionEnd })
  await devTools.send('Input.insertText', { text: word })
  await devTools.detach()
}

async function openNotices(app: App, person: { id: string; phone: string }) {
  await app.startAs(person)
  await app.openApplication('通知公告')
}

async function editOld(app: App) {
  await app.tap(`${OLD}的操作`)
  await app.tap('编辑')
}

test('a notice with a photo reaches each of a department once, and the counts follow as they read', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  await otherApp.startAs(foreman)
  await openNotices(app, manager)
  await app.tap('新增')
  await app.tap('保存')
  await expect(app.toast).toHaveText('请填写公告标题!')
  await app.field('公告标题').fill('停水通知')
  await app.row('公告分类').click()
  await page.getByRole('radio', { name: '通知' }).click()
  await app.tap('保存')
  await expect(app.toast).toHaveText('请填写公告内容!')

  await editor(page).click()
  for (const format of ['加粗', '更多', '下划线']) await app.tap(format)
  await compose(page, 'mingtiantingshui', '明天停水')
  const photo = await drawPicture(page, 'site.jpg', { width: 800, height: 600 })
  server.spoil('/api/upload/file', { drop: true })
  await app.choosePicture('插入图片', photo.buffer, photo.mimeType)
  await app.confirm('网络连接失败')
  await app.tap('放弃')
  await expect(editor(page)).toHaveText('明天停水')
  await app.choosePicture('插入图片', photo.buffer, photo.mimeType)
  await expect(app.toast).toHaveText('插入成功')

  await app.tap('保存')
  await expect(app.toast).toHaveText('选择接收人!')
  await app.row('接收人').click()
  await app.checkbox('工程部').click()
  await app.tap('确定')
  await expect(app.row('接收人：5人')).toBeVisible()
  server.spoil(SAVE, { drop: true })
  await app.tap('保存')
  await app.confirm('网络连接失败')
  await app.button('保存').dblclick()

  await expect(app.row('停水通知').first()).toContainText('明天停水')
  const sent = server.world.messages.filter(({ record }) => record.title === '停水通知')
  expect(sent.map(({ userId }) => userId).sort()).toEqual(['103', '201', '202', '203', '204'])
  await otherApp.row('公告 2 停水通知').click()
  await otherApp.row('停水通知').click()
  const picture = otherApp.screen.getByRole('img', { name: '图片' })
  await expect(picture).toHaveJSProperty('complete', true)
  await picture.click()
  await otherApp.screen.getByRole('dialog', { name: '图片预览' }).getByRole('button').click()
  await expect(otherApp.screen.locator('b u').first()).toHaveText('明天停水')
  await expect(otherApp.row('1人已读')).toContainText('4人未读')
  await otherApp.row('1人已读').click()
  await otherApp.tab('已读 1').click()
  await expect(otherApp.screen).toContainText(foreman.username)
})

test('nothing of a notice from a PC is lost by another title, nor by one more word', async ({
  app,
  page,
  server,
}) => {
  const notice = server.world.notices.find(
    ({ companyId, values }) => companyId === '11' && values.gonggaobiaoti === OLD,
  )
  if (!notice) throw new Error('The notice is missing')
  const video = (name: string) => `<video src="https://a.test/${name}.mp4" controls=""></video>`
  const table = '<table border="1"><tbody><tr><td style="background-color:#ff0">甲</td></tr></tbody></table>'
  const link = '<a href="https://a.test/x" target="_blank">链接</a>'
  const html = `${table}<p class="pc">正文${link}</p>${video('1')}${video('2')}<img src=x onerror="throw 1"><script>throw 2</script>`
  notice.values.gonggaoneirong = html

  await openNotices(app, manager)
  await editOld(app)
  await app.field('公告标题').fill('新标题')
  server.spoil('/api/form_record/set_record', { drop: true })
  await app.tap('修改')
  await expect(app.row('新标题').first()).toBeVisible()
  expect(notice.values).toMatchObject({ gonggaoneirong: html, fqr: manager.username, fqrid: manager.id })

  await app.tap('新标题的操作')
  await app.tap('编辑')
  await editor(page).getByText('正文').click()
  await expect(editor(page)).toBeFocused()
  await page.keyboard.type('再加')
  await app.tap('撤销')
  await app.tap('重做')
  for (const key of ['End', 'Enter']) await page.keyboard.press(key)
  // A number that is typed stays as it is, without a list that would number the next line once more.
  await page.keyboard.type('1. 甲')
  await app.goBack()
  await app.tap('取消')
  await app.tap('修改')
  await expect(app.row('新标题').first()).toBeVisible()
  const saved = notice.values.gonggaoneirong
  for (const part of [table, link, video('1'), video('2'), '再加', '1. 甲']) expect(saved).toContain(part)
  expect(saved).not.toMatch(/onerror|script/)
})

test('on a small phone, the first line of a notice stays above the keyboard', async ({ app, page }) => {
  const width = 360
  await page.setViewportSize({ width, height: 640 })
  await openNotices(app, manager)
  await app.tap('新增')
  const { height = 0 } = (await editor(page).boundingBox()) ?? {}
  await editor(page).click({ position: { x: width / 2, y: height - 20 } })
  await page.setViewportSize({ width, height: 330 })
  const toolsEnd = () =>
    page.getByRole('toolbar').evaluate((tools) => Math.round(tools.getBoundingClientRect().bottom))
  const firstLine = async () => Math.round((await editor(page).boundingBox())?.y ?? NaN)
  await expect.poll(async () => (await firstLine()) - (await toolsEnd())).toBeGreaterThanOrEqual(0)
})

test('a timed notice needs its time, and asks before it goes out at once', async ({ app, page, server }) => {
  await openNotices(app, manager)
  await editOld(app)
  await page.getByRole('switch', { name: '定时发送' }).click()
  await app.tap('修改')
  await expect(app.toast).toHaveText('请填写发送时间!')
  const year = new Date().getFullYear()
  await app.turnTo(app.row(/^发送时间/), `${year}年`, '01月', '01日', '00时', '00分')
  await app.tap('修改')
  await expect(app.dialog).toContainText('发送时间已过，公告将立即发出')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  expect(server.requests(SAVE)).toEqual([])
  await app.turnTo(app.row(/^发送时间/), `${year + 1}年`, '01月', '01日', '00时', '00分')
  await app.tap('修改')
  await expect(app.row(OLD).first()).toBeVisible()
  expect(server.requests(SAVE)).toHaveLength(1)
})

test('a linked notice is a web page that cannot lead ours elsewhere', async ({ app, page, server }) => {
  await page.route('https://outside.test/**', (route) =>
    route.fulfill({
      contentType: 'text/html; charset=utf-8',
      body: '<meta charset=utf-8><h1>外部网页</h1><script>try { top.location = "away" } catch { }</script>',
    }),
  )
  await openNotices(app, manager)
  await editOld(app)
  await app.row('内容来源').click()
  await page.getByRole('radio', { name: '外部链接' }).click()
  await app.field('公告内容').fill('HTTPS://outside.test/a')
  await app.tap('修改')
  await app.row(OLD).first().click()
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('外部网页')
  await expect(app.row('8人已读')).toBeVisible()
  expect(page.url()).toContain(server.url)

  await app.goBack()
  await app.tap(`${OLD}的操作`)
  await app.tap('删除')
  await expect(app.row(OLD)).toHaveCount(0)
})
