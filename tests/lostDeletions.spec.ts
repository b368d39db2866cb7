// A deletion is lost. Only a list that no longer has the entry proves that it is gone, and a busy server proves nothing.
import type { Page } from '@playwright/test'
import { findConstruction } from '../service/areas/construction/world.ts'
import { invoicesOf } from '../service/areas/invoices/invoices.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, swipe, test, type App } from './fixtures.ts'

interface Deletion {
  path: string
  open: (app: App, page: Page) => Promise<void>
  remove: (app: App) => Promise<void>
  count: (server: TestServer) => number
}

async function openProject(app: App, name: string, card: string) {
  await app.tab('项目').click()
  const project = app.screen.getByRole('article').filter({ hasText: name })
  await project.getByRole('button', { name: '编号' }).click()
  await app.row(card).click()
}

const deletions: Record<string, Deletion> = {
  'a part of a project': {
    path: '/api/project_progress/del_area',
    async open(app, page) {
      await openProject(app, '望湖花园二期', '总完成比例')
      await swipe(page, app.row('% 101室'), -100)
    },
    async remove(app) {
      await app.tap('删除101室/A户型')
      await app.confirm('确定要删除该部位吗？')
    },
    count: ({ world }) => findConstruction(world, 'XM1102')?.parts.length ?? 0,
  },
  'somebody on a site’s staff': {
    path: '/api/project_user/del',
    async open(app, page) {
      await openProject(app, '云杉路综合管廊', '项目部')
      await swipe(page, app.row('赵铁柱 施工员'), -120)
    },
    async remove(app) {
      await app.tap('删除赵铁柱')
      await app.confirm('确定要删除吗？')
    },
    count: ({ world }) => world.projectStaff.length,
  },
  'a worker': {
    path: '/api/labor_user/del',
    async open(app, page) {
      await openProject(app, '云杉路综合管廊', '考勤')
      await app.tab('工人信息').click()
      await swipe(page, app.row(/^冯二宝/), -150)
    },
    async remove(app) {
      await app.tap('删除冯二宝')
      await app.confirm('确定要删除该人员吗?')
    },
    count: ({ world }) => world.workers.length,
  },
  'a notice': {
    path: '/application/notice/del',
    open: (app) => app.openApplication('通知公告'),
    async remove(app) {
      await app
        .row(/的操作$/)
        .first()
        .click()
      await app.tap('删除')
    },
    count: ({ world }) => world.notices.length,
  },
  'an invoice': {
    path: '/application/ticket/del',
    async open(app) {
      await app.openApplication('材料发票')
      await app.tab('按销售方分组').click()
      await app.row('浙江远达钢铁有限公司').click()
      await app.tap('操作')
      await app.screen.getByRole('checkbox').first().click()
    },
    async remove(app) {
      await app.tap('删除')
      await app.confirm('确认删除吗？')
    },
    count: ({ world }) => invoicesOf(world).length,
  },
}

for (const [name, { path, open, remove, count }] of Object.entries(deletions)) {
  test(`${name}: it is gone when the list says so, not when the server is busy`, async ({
    app,
    page,
    server,
  }) => {
    await page.clock.install()
    await app.startAs(DEMO_PEOPLE.master)
    await open(app, page)
    const before = count(server)
    await page.route('**/service/**', (route) =>
      route.request().url().endsWith(path)
        ? route.abort()
        : route.fulfill({ json: { code: 0, msg: '系统繁忙', data: null } }),
    )
    await remove(app)
    await app.waitForDialog()
    await page.unroute('**/service/**')
    await app.confirm('可能已提交成功')
    expect(count(server)).toBe(before)

    server.spoil(path, { drop: true, afterEffect: true })
    await remove(app)
    await expect.poll(() => server.requests(path).length).toBe(1)
    await expect(page.locator('.blocking')).toHaveCount(0)
    expect([before - count(server), await app.dialog.isVisible()]).toEqual([1, false])
  })
}
