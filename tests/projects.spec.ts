import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { master, foreman, ganger } = DEMO_PEOPLE
const LIST = '/api/project_catalog/list'

const card = (app: App, name: string) => app.screen.getByRole('article').filter({ hasText: name })
const total = (app: App) => app.row('合同签约总额').locator('b')
/** The sum of the cards' contracts, in hundredths of 万. */
const sumOfCards = (texts: string[]) =>
  texts.reduce((sum, text) => sum + Math.round(Number(/[\d.]+/.exec(text)?.[0]) * 100), 0)

async function openProjects(app: App, person = master) {
  await app.startAs(person)
  await app.tab('项目').click()
  await expect(app.screen.getByRole('article').first()).toBeVisible()
}

const scrollToEnd = (app: App) =>
  expect(async () => {
    await app.screen.getByRole('article').last().scrollIntoViewIfNeeded()
    await expect(app.screen.getByText('- 加载完毕 -')).toBeVisible({ timeout: 200 })
  }).toPass()

test('projects are found by type, client and date over all pages, and the totals are theirs', async ({
  app,
  server,
}) => {
  await openProjects(app)
  server.spoil(LIST, { drop: true })
  await app.screen.getByRole('article').last().scrollIntoViewIfNeeded()
  await app.dismiss('网络连接失败')
  await app.tap('加载失败，点击重试')
  await scrollToEnd(app)
  const all = await app.row('经营合同金额').allTextContents()
  expect(all.length).toBeGreaterThan(20)
  expect(sumOfCards(all)).toBe(
    Math.round(Number((await total(app).innerText()).replace(/[^\d.]/g, '')) * 100),
  )

  await app.tap('搜索')
  for (const name of ['教育建筑', '市政工程', '近半年']) await app.tap(name)
  await app.screen.getByRole('textbox', { name: '建设单位' }).fill('余杭')
  await app.tap('确定')
  await expect(card(app, '良渚第二小学扩建')).toBeVisible()
  await app.tap('移除教育建筑')
  await expect(card(app, '仁和大道改造提升')).toBeVisible()
  await expect(card(app, '良渚第二小学扩建')).toHaveCount(0)
  expect(server.requests(LIST).at(-1)?.fields).toMatchObject({
    jianzhuleixing: '["市政工程"]',
    jianshedanwei: '余杭',
  })

  await app.tap('在施项目')
  await app.tap('完工项目')
  await expect(card(app, '东塘河整治工程')).toBeVisible()
  await expect(app.button('移除市政工程')).toHaveCount(0)
})

test('a new question that fails shows no old cards; a failed refresh keeps them', async ({ app, server }) => {
  await openProjects(app)
  await app.tab('首页').click()
  server.spoil(LIST, { drop: true })
  await app.tab('项目').click()
  await app.dismiss('网络连接失败')
  await expect(card(app, '云杉路综合管廊')).toBeVisible()

  server.spoil(LIST, { refuse: { code: 0, msg: '服务繁忙' } })
  await app.tap('在施项目')
  await app.tap('完工项目')
  await app.dismiss('服务繁忙')
  await expect(app.screen.getByRole('article')).toHaveCount(0)
  await expect(total(app)).toHaveText('--')
  await app.tap('重试')
  await expect(card(app, '东塘河整治工程')).toBeVisible()
})

test('the example project is closed after a question, unless the server refuses', async ({ app, server }) => {
  await openProjects(app)
  const example = card(app, '示例项目')
  await app.tap('收起示例项目')
  await expect(example).not.toContainText('动态利润率')
  server.spoil('/api/project_catalog/close', { refuse: { code: 0, msg: '暂时不能关闭' } })
  await app.tap('关闭示例项目')
  await app.dismiss('关闭后无法恢复哦')
  await app.dismiss('暂时不能关闭')
  await expect(example).toBeVisible()
  await app.tap('关闭示例项目')
  await app.dismiss('关闭后无法恢复哦')
  await expect(example).toHaveCount(0)
})

test('somebody sees the tabs that were granted, and is told whom to ask for others', async ({
  app,
  otherApp,
}) => {
  await openProjects(app, foreman)
  await expect(app.button('项目权限配置')).toHaveCount(0)
  await card(app, '云杉路综合管廊').getByRole('button', { name: '经营合同金额' }).click()
  await expect(app.dialog).toContainText('您没有【合同经营】的查看权限，请联系管理员配置')
  await app.tap('我知道了')

  await openProjects(otherApp, ganger)
  await card(otherApp, '云杉路综合管廊').getByRole('button', { name: '编号' }).click()
  await expect(otherApp.dialog).toContainText('您没有项目详情的查看权限，请联系管理员配置')
})
