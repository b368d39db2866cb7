import type { Page } from '@playwright/test'
import { DEMO_PEOPLE, expect, test } from './fixtures.ts'

test.use({ build: 'developer' })

const answer = (page: Page) => page.getByRole('region', { name: '人员与部门' }).getByRole('paragraph')

test.beforeEach(async ({ app }) => {
  await app.storeSession(DEMO_PEOPLE.master)
  await app.open('#/pages/developer/index')
})

test('a whole department is picked, one of it taken out again, and the choice is there next time', async ({
  app,
  page,
}) => {
  await app.tap('选择人员')
  await app.checkbox('工程部').click()
  await expect(app.button('工程部的下级')).toBeDisabled()
  await app.field('搜索人员姓名').fill('晓')
  await app.checkbox('林晓雯').click()
  await app.goBack()
  await app.tap('已选择：6人')
  await app.tap('移除马永福')
  await app.goBack()
  await app.tap('取消')
  await app.tap('确认')
  await app.button('确定').dblclick()
  await expect(answer(page)).toHaveText('选择了：林晓雯、赵铁柱、吴志强、郑文静、黄志明')

  await app.tap('选择人员')
  await app.tap('财务部的下级')
  await expect(app.checkbox('林晓雯')).toBeChecked()
  await app.checkbox('全选').click()
  await app.goBack()
  await app.tap('确定')
  await expect(answer(page)).toHaveText('选择了：赵铁柱、吴志强、郑文静、黄志明')
})

test('a department that loses its ticks leaves none on those below it', async ({ app }) => {
  await app.tap('选择人员')
  await app.tap('工程部的下级')
  await app.checkbox('云杉路项目部').click()
  await app.tap('选择人员')
  for (let time = 0; time < 2; time++) await app.checkbox('工程部').click()
  await expect(app.button('已选择：0人')).toBeVisible()
  await app.tap('工程部的下级')
  await expect(app.checkbox('云杉路项目部')).not.toBeChecked()
})

test('chosen members survive levels and searches, and Back clears the search before it climbs', async ({
  app,
  page,
}) => {
  await app.tap('多个成员')
  await app.row('工程部').click()
  await app.checkbox('赵铁柱').click()
  await app.field('搜索关键词').fill('志')
  await app.checkbox('吴志强').click()
  await app.checkbox('黄志明').click()
  await app.goBack()
  await expect(app.checkbox('赵铁柱')).toBeChecked()
  await app.goBack()
  await expect(app.row('财务部')).toBeVisible()
  await app.field('搜索关键词').fill('黄志')
  await app.checkbox('黄志明').click()
  await app.button('确定').dblclick()
  await expect(answer(page)).toHaveText('选择了：赵铁柱、吴志强')

  await app.tap('单个成员')
  await app.row('工程部').click()
  await app.checkbox('赵铁柱').click()
  await app.row('云杉路项目部').click()
  await app.checkbox('郑文静').click()
  await app.tap('确定')
  await expect(answer(page)).toHaveText('选择了：郑文静')
})

test('Back leads to the same place in a level that is longer than the screen', async ({ app, page }) => {
  await page.setViewportSize({ width: 390, height: 300 })
  for (const picker of ['选择人员', '单个成员', '选择部门']) {
    await app.open('#/pages/developer/index')
    await app.tap(picker)
    const department = app.row(/^工程部(的下级|（)/)
    await expect(department).not.toBeInViewport()
    await department.click()
    await expect(department).toBeHidden()
    await app.goBack()
    await expect(department).toBeInViewport()
  }
})

test('a level that cannot be loaded leaves path, level and tick as they are', async ({
  app,
  page,
  server,
}) => {
  const path = page.getByRole('navigation', { name: '所在部门' })
  await app.tap('选择部门')
  await app.tap('工程部的下级')
  await expect(path).toHaveText(/^组织架构\s*>\s*工程部$/)
  server.spoil('/api/depart/lists', { drop: true })
  await app.tap('云杉路项目部的下级')
  await app.confirm('网络连接失败')
  await app.checkbox('云杉路项目部').click()
  await expect(path).toHaveText(/^组织架构\s*>\s*工程部$/)
  await app.tap('确定')
  await expect(answer(page)).toHaveText('选择了：云杉路项目部')
})
