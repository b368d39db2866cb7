import type { Page } from '@playwright/test'
import { addFeedback } from '../service/areas/help/seed.ts'
import { DEMO_PEOPLE, DINGTALK, expect, test, type App } from './fixtures.ts'
import { qrPicture } from './pictures.ts'

const { master, foreman, clerk } = DEMO_PEOPLE
const SAVE = '/api/feed/add'

async function openHelp(app: App, person = foreman) {
  await app.startAs(person)
  await app.openFromMe('客服与帮助')
}

const pictures = (app: App) => app.screen.getByRole('button', { name: /^查看第\d张$/ })

async function choose(app: App, page: Page, ...names: string[]) {
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    app.tap('添加图片').then(() => app.tap('选择图片')),
  ])
  const buffer = qrPicture('现场')
  await chooser.setFiles(names.map((name) => ({ name, mimeType: 'image/gif', buffer })))
}

test('feedback waits for its photos, and its reply runs nothing', async ({ app, page, server }) => {
  server.world.feedbacks = []
  await openHelp(app)
  await app.tap('意见反馈')
  await app.tap('写两句')
  await expect(app.screen).toContainText('操作疑问')
  await app.field('反馈内容').fill('拍照后希望能直接标注')
  await app.field('常用手机').fill('1390000000')
  await app.tap('提交')
  await expect(app.toast).toHaveText('请正确填写手机号码！')
  await app.field('常用手机').fill(foreman.phone)

  const arrival: { arrive?: () => void } = {}
  server.spoil('bucket POST', { refuse: { code: 0, msg: '' } })
  server.spoil('bucket POST', { delay: new Promise<void>((resolve) => (arrival.arrive = resolve)) })
  await choose(app, page, '1.gif')
  await expect(app.toast).toHaveText('上传失败，请重试')
  await choose(app, page, '2.gif', '3.gif')
  await app.button('提交').dblclick()
  await expect(pictures(app)).toHaveCount(2)
  expect(server.requests(SAVE)).toEqual([])
  arrival.arrive?.()
  await app.expectPage('mine/opinion')
  expect(server.requests(SAVE)).toHaveLength(1)
  expect(server.world.feedbacks).toMatchObject([{ type: '2', image: [{}, {}, {}], phone: foreman.phone }])

  const [feedback] = server.world.feedbacks
  const hostile = `<img src=x onerror="document.title='被改'"><b>${'好'.repeat(79)}</b><script>document.title='被改'</script>`
  Object.assign(feedback ?? {}, { reply: `${hostile}的！` })
  await app.tap('返回')
  await app.tap('意见反馈')
  const card = app.screen.getByRole('article')
  await expect(card).toContainText(`${'好'.repeat(79)}的...`)
  await app.tap('查看全部回复>>')
  await expect(card).toContainText('好的！')
  await app.row('拍照后').click()
  await expect(app.screen).toContainText('好的！')
  await expect(app.button('提交')).toBeHidden()
  expect(await page.title()).not.toBe('被改')
})

test('a photo of a feedback arrives though another one is deleted meanwhile', async ({
  app,
  page,
  server,
}) => {
  let arrive!: () => void
  await openHelp(app)
  await app.tap('意见反馈')
  await app.tap('写两句')
  await choose(app, page, '1.gif')
  await expect(pictures(app)).toHaveCount(1)
  server.spoil('bucket POST', { delay: new Promise<void>((resolve) => (arrive = resolve)) })
  await choose(app, page, '2.gif')
  await app.tap('删除第1张')
  await app.confirm('确定要删除该图片吗')
  await expect(pictures(app)).toHaveCount(0)
  arrive()
  await expect(pictures(app)).toHaveCount(1)
})

test('a long feedback folds, and a message leads to its reply', async ({ app, server }) => {
  await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
  const [forty, more] = ['字'.repeat(40), '字'.repeat(41)]
  const reply = '见<a href="https://files.test/1">模板</a>'
  server.world.feedbacks = []
  for (const content of [forty, more]) addFeedback(server.world, { userId: clerk.id, content, reply })
  await openHelp(app, clerk)
  await app.tap('意见反馈')
  await expect(app.button('展开全文')).toHaveCount(1)
  await expect(app.button(`${forty}...`)).toBeVisible()
  await app.tap('展开全文')
  await expect(app.button(more)).toBeVisible()
  await app.screen.getByText('模板').first().click()
  expect(await app.deviceCalls('openUrl')).toEqual([['https://files.test/1']])
})

test('an article is found by a word and leads to the next one; back leads to the same place', async ({
  app,
}) => {
  await openHelp(app)
  await app.tap('帮助手册')
  await app.row('报表').click()
  await app.goBack()
  await app.row('流程审批').click()
  await app.field('搜索关键词').fill('驳回')
  await expect(app.row('发起一张采购申请')).toBeHidden()
  await app.row('驳回之后重新提交').click()
  await app.screen.getByRole('link').click()
  await expect(app.heading('加签、送阅与移办')).toBeVisible()
  await app.goBack()
  await expect(app.heading('驳回之后重新提交')).toBeVisible()
  await app.goBack()
  await expect(app.field('搜索关键词')).toHaveValue('驳回')
  await expect(app.row('驳回之后重新提交')).toBeVisible()
})

test('the common problems are numbered on, and videos play', async ({ app, page }) => {
  await openHelp(app)
  await app.tap('更多')
  await expect(app.row(/^12\./)).toBeVisible()
  await app.goBack()
  await app.tap('帮助手册')
  await app.tab('视频').click()
  await app.row('新手视频').click()
  await app.tap('播放认识首页')
  await expect(page.locator('video')).toHaveJSProperty('paused', false)
  await app.goBack()
  await expect(page.locator('video')).toHaveCount(0)
  await app.expectPage('mine/manualLists')
})

test.describe('the ways to the customer service', () => {
  test('are a call, and a chat under the header of the app', async ({ app, page }) => {
    await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
    await openHelp(app, master)
    await app.tap('客服热线')
    expect(await app.deviceCalls('openUrl')).toEqual([['tel:4000000000']])
    await app.tap('在线客服')
    await expect(app.heading('客服服务')).toBeVisible()
    await expect(page.frameLocator('iframe').getByText('演示客服')).toBeVisible()
  })

  test.describe('inside DingTalk', () => {
    test.use({ userAgent: DINGTALK })
    test('are its own conversation page', async ({ app }) => {
      await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
      await app.open('#/pages/login/c-ponents/dingdingLogin?corpId=ding1')
      await app.tap('进入')
      await app.openFromMe('客服与帮助')
      await app.tap('在线客服')
      const [[address = ''] = []] = (await app.deviceCalls('openUrl')) as string[][]
      const query = [...new URL(address).searchParams]
      expect(query.map(([key]) => key)).toEqual([
        'ddtab',
        'wh_biz',
        'showmenu',
        'goodsCode',
        'corpId',
        'token',
      ])
      expect(query[4]?.[1]).toBe('ding1')
      await app.expectPage('mine/serviceAndHelp/serviceAndHelp')
    })
  })
})
