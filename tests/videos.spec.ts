import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'

const { foreman } = DEMO_PEOPLE
const PLAY = '/api/study/play'

const rows = (app: App) => app.screen.getByRole('article')

async function watch(page: Page, app: App, title: string, seconds: number) {
  await app.button(`播放${title}`).first().click()
  await expect(page.locator('video')).toHaveJSProperty('paused', false)
  await page.clock.fastForward(seconds * 1000)
  await app.tap('关闭')
  await expect(page.locator('video')).toHaveCount(0)
}

test('a video waits while the app is away, and one that does not load can be tried again', async ({
  app,
  page,
}) => {
  const player = page.locator('video')
  await page.route('**/*.webm', (route) => route.abort(), { times: 1 })
  await app.startAs(foreman)
  await app.openFromMe('视频中心')
  await app.row(/^播放/).first().click()
  await app.tap('重试')
  await expect(player).toHaveJSProperty('paused', false)
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect(player).toHaveJSProperty('paused', true)
})

test('a closed video and the pictures of a closed page are fetched no further', async ({
  app,
  browserName,
  page,
  server,
}) => {
  for (const video of server.world.videos) video.cover_image = [{ url: `${server.url}${video.id}.jpg` }]
  await page.route(/\.(jpg|webm)$/, () => undefined)
  const ended = (file: RegExp) => page.waitForEvent('requestfailed', (request) => file.test(request.url()))
  await app.startAs(foreman)
  await app.openFromMe('视频中心')
  await Promise.all([page.waitForRequest(/webm$/), app.row(/^播放/).first().click()])
  await Promise.all([ended(/webm$/), app.tap('关闭')])
  // WebKit always fetches a picture to its end.
  if (browserName === 'chromium') await Promise.all([ended(/jpg$/), app.goBack()])
})

test('a play counts after a minute, once, and only while the video centre is open', async ({
  app,
  page,
  server,
}) => {
  await page.clock.install()
  for (const video of server.world.videos) video.duration = '1:20'
  await app.startAs(foreman)
  await watch(page, app, '项目成本怎样管到每一天', 70)
  await app.openFromMe('视频中心')
  const hot = [...server.world.videos].sort((a, b) => b.play_num - a.play_num)[0]
  const plays = hot?.play_num ?? 0
  await watch(page, app, hot?.data_name ?? '', 30)
  expect(server.requests(PLAY)).toEqual([])
  await watch(page, app, hot?.data_name ?? '', 62)
  await expect.poll(() => server.requests(PLAY)).toHaveLength(1)
  expect(hot?.play_num).toBe(plays + 1)
})

test('videos are narrowed by classification, labels, a word and a sort, and a reset leads back', async ({
  app,
  page,
  server,
}) => {
  const drawer = page.getByRole('dialog', { name: '筛选' })
  const tap = (name: string) => drawer.getByRole('button', { name, exact: true }).click()
  const lastSearch = () => (server.requests('/api/study/list').at(-1)?.fields as { search?: string }).search
  await app.startAs(foreman)
  await app.openFromMe('视频中心')
  await app.row('教学视频').click()
  await app.button('查看全部').first().click()
  await expect(app.heading('快速入门')).toBeVisible()
  await expect(rows(app)).toHaveCount(5)

  await app.tap('筛选')
  await expect(drawer.getByRole('button', { name: '快速入门' })).toHaveAttribute('aria-pressed', 'true')
  for (const name of ['流程审批', '领导层', '管理员', '由高到低', '确定']) await tap(name)
  await expect(app.heading('流程审批')).toBeVisible()
  await expect
    .poll(() => JSON.parse(lastSearch() ?? '{}') as unknown)
    .toEqual({
      play_num: { field_type: 'Sort', field_value: 'desc' },
      repository_name: { field_type: 'Choice', field_value: ['流程审批'] },
      data_label: { field_type: 'Choice', field_value: ['管理员', '领导层'] },
    })
  await app.field('搜索关键词').fill('加签')
  await app.field('搜索关键词').press('Enter')
  await expect(rows(app)).toHaveCount(1)

  const before = server.requests('/api/study/list').length
  await app.tap('筛选')
  await expect(drawer.getByRole('button', { name: '领导层' })).toHaveAttribute('aria-pressed', 'true')
  await tap('确定')
  await expect(drawer).toBeHidden()
  expect(server.requests('/api/study/list')).toHaveLength(before)
  await app.field('搜索关键词').fill('')
  await app.field('搜索关键词').press('Enter')
  await app.tap('筛选')
  await tap('重置')
  await tap('确定')
  await expect(app.heading('快速入门')).toBeVisible()
  await expect(rows(app)).toHaveCount(5)
})
