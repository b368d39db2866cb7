import { DEMO_PEOPLE, expect, test } from './fixtures.ts'

const [GREEN, YELLOW, RED] = ['rgb(12, 127, 70)', 'rgb(168, 88, 0)', 'rgb(208, 37, 40)']

test('budget monitoring warns of what goes beyond its budget, and shows the subjects behind it', async ({
  app,
  server,
}) => {
  const group = (title: string) => app.screen.getByRole('heading', { name: title, exact: true }).locator('..')
  await app.startAs(DEMO_PEOPLE.foreman)
  await app.openApplication('预算监控')
  // As a phone writes what is dictated.
  await app.screen.getByRole('searchbox').fill('仁和大道。')
  await expect(app.row('合同金额')).toHaveCount(1)
  server.spoil('/application/budget/info', { drop: true })
  await app.row('仁和大道改造提升').click()
  await app.confirm('网络连接失败')
  await app.tap('重试')

  const amount = (text: string) => app.screen.getByText(text, { exact: true })
  await expect(amount('￥2,908,800.00').first()).toHaveCSS('color', RED)
  await expect(amount('￥3,999,600.00')).toHaveCSS('color', YELLOW)
  await expect(amount('￥959,904.00').last()).toHaveCSS('color', GREEN)
  await expect(amount('￥-15,725.50')).toHaveCSS('color', RED)

  await group('材料').getByRole('button', { name: '更多' }).click()
  await expect(app.heading('钢材')).toBeVisible()
  await expect(amount('￥3,999,600.00')).toHaveCSS('color', YELLOW)
  await app.tap('返回')
  await group('分包').getByRole('button', { name: '更多' }).click()
  await expect(app.screen).toContainText('暂无数据')
})
