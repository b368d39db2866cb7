/*
 * Times the tap that opens the chooser of a shop's packages against opening an empty page, then
 * checks what the ticking of five unpaid orders leaves behind. The chooser comes first and runs on
 * the real clock; after that the orders are added and the page gets a clock that the test moves.
 * openShop walks to the shop once, and the later steps go on from there on the same page.
 */
import type { Page } from '@playwright/test'
import { SECOND } from '../src/lib/time.ts'
import { addOrder, packageItem } from '../service/areas/shop/orders.ts'
import { DEMO_PEOPLE, QINGLING } from '../service/people.ts'
import type { TestServer } from '../service/testServer.ts'
import { openPhone, rest, signIn, timeOpening, TOP, type Bench, type Row } from './harness.ts'
import { move, openEmptyPage, usageOf, usageRows } from './moves.ts'

const { manager } = DEMO_PEOPLE

async function openShop(page: Page, server: TestServer): Promise<void> {
  await signIn(page, server, manager)
  await page.goto(server.url, { waitUntil: 'networkidle' })
  await page.getByRole('button', { name: '系统消息' }).tap()
  await page.getByRole('button', { name: '立即续费' }).tap()
  await page.getByRole('button', { name: '点击续费' }).waitFor()
  await rest()
}

export async function measureShop(bench: Bench): Promise<Row[]> {
  const { browser, developer } = bench
  const [floor, shop] = [await openEmptyPage(bench), await openPhone(browser)]
  await openShop(shop.page, developer)
  /** Another good's packages come first, so that these are not there yet. */
  async function timeChooser(): Promise<number> {
    const close = () => shop.page.getByRole('button', { name: '关闭' }).tap().then(rest)
    await shop.page.getByRole('tab', { name: '增值服务' }).tap()
    await shop.page.getByRole('button', { name: '购买套餐' }).first().tap()
    // Shows that the other good's packages have loaded and so taken the place of those from the
    // last round.
    await shop.page.getByRole('radio', { name: '1,000条' }).waitFor()
    await close()
    await shop.page.getByRole('tab', { name: '解决方案' }).tap()
    await rest()
    const { usable } = await timeOpening(shop.page, '点击续费', '2年', '2年')
    await rest()
    await close()
    return usable
  }
  const times = await bench.repeat(async () => {
    const small = await move(floor.page, 'small')
    await rest()
    await move(floor.page, '返回')
    return { value: await timeChooser(), floor: small }
  })
  await floor.close()

  // Added only now, so that their ticking does not disturb the times above.
  for (let count = 0; count < 5; count++)
    addOrder(developer.world, QINGLING, [packageItem(developer.world, QINGLING, '81', '81100')])
  // By now the other pages' files have been fetched, which would be counted too.
  await shop.page.clock.install()
  // Not with a finger: on the new clock, its last tap is still to come.
  await shop.page.getByRole('button', { name: '订单记录' }).click()
  await shop.page.locator(TOP).getByRole('button', { name: '返回' }).tap()
  await shop.page.getByRole('region', { name: '待支付订单' }).waitFor()
  const usageAfter = async (ticks: number) => {
    // Runs the timers due in that span at once instead of waiting it out.
    await shop.page.clock.runFor(ticks * SECOND)
    return usageOf(shop.devTools)
  }
  // The first 60 ticks let the page settle, so that the difference shows what the next 600 add.
  const before = await usageAfter(60)
  const after = await usageAfter(600)
  await shop.close()

  return [
    { name: 'Tap to a package that can be chosen', ...times, unit: 'ms', limit: 3 },
    ...usageRows('600 ticks of 5 orders', before, after),
  ]
}
