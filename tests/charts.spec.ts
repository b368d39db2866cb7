import type { Locator, Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, swipe, test } from './fixtures.ts'

test.use({ build: 'developer' })

/** A point of a chart has no name. */
async function tapAt(page: Page, chart: Locator, right: number, down: number) {
  const { x, y, width, height } = (await chart.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  await page.touchscreen.tap(x + width * right, y + height * down)
}

test('a chart is enlarged, read and left by either way back, also at once and twice quickly', async ({
  app,
  os,
  page,
}) => {
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.open('#/pages/developer/charts')
  const stacked = app.screen.getByRole('figure').nth(1)
  await stacked.scrollIntoViewIfNeeded()
  const place = await stacked.boundingBox()
  const enlarge = stacked.getByRole('button', { name: '全屏查看' })

  await app.touch(enlarge)
  await app.expectPage('object/prjEchartbig')
  const large = app.screen.locator('svg').last()
  await expect(large).toContainText('单位(万元)')
  await tapAt(page, large, 0.5, 0.3)
  await expect(app.screen).toContainText('<b>桥</b>18万元')
  await app.tap('返回')
  await app.expectPage('developer/charts')

  await enlarge.click()
  await (os === 'ios' ? app.tap('返回') : app.goBack())
  await app.expectPage('developer/charts')
  await enlarge.dblclick()
  await app.expectPage('object/prjEchartbig')
  await app.button('返回').last().dblclick()
  await app.expectPage('developer/charts')
  expect(await stacked.boundingBox()).toEqual(place)
})

test('a chart whose library got lost on the way is fetched again, and a tap opens its tip, but no finger that scrolls', async ({
  app,
  page,
}) => {
  let isLost = true
  await page.route('**/library-*.js', (route) => (isLost ? route.abort() : route.continue()))
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.open('#/pages/developer/charts')
  const chart = app.screen.getByRole('figure').first()
  const retry = chart.getByRole('button', { name: '加载失败，点击重试' })
  await expect(retry).toBeVisible()
  isLost = false
  await expect(async () => {
    if (await retry.isVisible()) await retry.click({ timeout: 500 })
    await expect(chart).toContainText('项目产值走势图', { timeout: 1000 })
  }).toPass()

  const tip = chart.getByText('1,204.33万元')
  const place = await chart.boundingBox()
  // ECharts takes a quick touch for a tap if it ends at the place of the chart where it began. A thumb never scrolls so straight.
  await swipe(page, chart, 30, -100)
  await expect.poll(() => chart.boundingBox()).not.toEqual(place)
  await expect(chart.getByText(/\d万元$/)).toHaveCount(0)
  // The page may still be moving, and the chart with it.
  await expect(async () => {
    await chart.scrollIntoViewIfNeeded()
    await tapAt(page, chart, 0.95, 0.7)
    await expect(tip).toBeInViewport({ timeout: 1000 })
  }).toPass()
  await app.heading('走势').tap()
  await expect(tip).toBeHidden()
})
