import type { Page } from '@playwright/test'
import { CHENGJIANG } from '../service/people.ts'
import { sendSystemMessage } from '../service/post.ts'
import { DEMO_PEOPLE, DINGTALK, expect, test, type App } from './fixtures.ts'

const { foreman, master } = DEMO_PEOPLE
const payReferer = 'https://pay.example.com'

const good = (app: App, name: string) => app.screen.getByRole('article', { name, exact: true })
const option = (page: Page, name: string | RegExp) => page.getByRole('radio', { name })

/** Another app covers ours, or leaves it in sight again. */
const setHidden = (page: Page, isHidden: boolean) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)

async function openShop(app: App, settings: Parameters<App['useSettings']>[0] = {}) {
  // Without the first, no phone gets to WeChat.
  await app.useSettings({ payReferer, ...settings })
  await app.startAs(master)
  await app.tap('系统消息')
  await app.tap('立即续费')
  await expect(app.heading('续费与发票')).toBeVisible()
}

test('from the system message, a company renews with coupons and pays what the order shows', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  await openShop(app)
  await good(app, '劳务实名制').getByRole('button', { name: '购买开通' }).click()
  await option(page, '1-5人').click()
  await expect(page.getByText('无法购买')).toBeVisible()
  await app.tap('加入购物车')
  await app.tap('关闭')
  await good(app, '工程项目管理').getByRole('button', { name: '点击续费' }).click()
  for (const first of ['6-20人', '1年']) await expect(option(page, first)).toBeChecked()
  await option(page, '2年').click()
  await app.tap('加入购物车')
  await app.tab('增值服务').click()
  await good(app, '短信套餐').getByRole('button', { name: '购买套餐' }).click()
  await option(page, '1,000条').click()
  await app.tap('加入购物车')

  await app.reload()
  await app.tap('购物车，2件')
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  await expect(app.screen).toContainText('合计：￥3,679.82')
  for (const group of ['解决方案', '增值服务']) {
    await app.screen.getByRole('region', { name: group }).getByRole('button', { name: '可用优惠' }).click()
    await expect(app.tab('可使用')).toHaveAttribute('aria-selected', 'true')
    await app.tab('不可用').click()
    await app.tap('关闭')
  }
  await app.button('结算').dblclick()
  for (const [item, coupon] of [
    ['工程项目管理', '折扣券 8折'],
    ['短信套餐', '现金券 ¥20.10'],
  ] as const) {
    await app.screen.getByRole('region', { name: item }).getByRole('button').click()
    await option(page, coupon).click()
    await app.tap('确定')
  }
  await expect(app.screen).toContainText('实付：￥2,939.76')

  const opened = page.waitForEvent('popup')
  await app.button('支付').dblclick()
  const payPage = await opened
  await expect(payPage.getByText('￥2939.76')).toBeVisible()
  await payPage.getByRole('button', { name: '付款' }).click()
  await expect(payPage.getByText('付款成功')).toBeVisible()
  await payPage.close()
  await app.tap('是')

  await expect(app.screen.getByRole('article').first()).toContainText('已成交')
  expect(server.requests('/api/order/create')).toHaveLength(1)
  expect(server.requests('/api/pay/scan')).toHaveLength(1)
  expect(server.world.coupons.filter(({ userId, isUsed }) => userId === master.id && isUsed)).toHaveLength(3)
  await app.goBack()
  await app.tap('去选购')
  await expect(good(app, '工程项目管理')).toContainText('剩余74')
  await app.tab('增值服务').click()
  await expect(good(app, '短信套餐')).toContainText('剩余：1008条')
})

/** Orders 200 ID card recognitions, for 30 yuan, and stays on the order's page. */
async function order(app: App) {
  await app.tab('增值服务').click()
  await good(app, '身份证识别').getByRole('button', { name: '购买套餐' }).click()
  await app.button('立即购买').dblclick()
  await expect(app.heading('支付订单')).toBeVisible()
}

test('on an Android phone, a cancelled and a failed payment change nothing, and the next one counts once', async ({
  app,
  page,
  server,
}) => {
  await page.goto(`${server.url}settings.js`)
  await page.evaluate(() => localStorage.setItem('privacyConsent', 'true'))
  await openShop(app, { device: 'double', doubleAnswers: { payment: 'cancelled' } })
  await order(app)
  await app.goBack()
  await app.tap('关闭')
  await app.tap('订单记录')
  await app.screen.getByRole('article').first().getByRole('button', { name: '待付款' }).click()
  for (const payment of ['failed', 'paid'] as const) {
    await app.button('支付').dblclick()
    await expect.poll(() => app.deviceCalls('pay')).toHaveLength(payment === 'failed' ? 1 : 2)
    await expect(app.button('支付')).toBeEnabled()
    expect(server.world.orders[0]?.state).toBe('unpaid')
    await page.evaluate(
      (next) => Object.assign(window.deviceDouble?.answers ?? {}, { payment: next }),
      payment,
    )
  }
  await app.button('支付').dblclick()
  await app.confirm('购买成功！')
  await expect(app.heading('全部订单')).toBeVisible()
  await expect(app.screen.getByRole('article').first()).toContainText('已成交')
  expect(await app.deviceCalls('pay')).toHaveLength(3)
  await app.screen.getByRole('article').first().getByRole('button', { name: '已成交' }).click()
  await app.tap('复制')
  await expect(app.toast).toHaveText('复制成功')
  expect(await app.deviceCalls('copyText')).toEqual([[expect.stringMatching(/^QS\d+$/)]])
  await app.tap('返回')
  await app.tap('返回')
  await expect(good(app, '身份证识别')).toContainText('剩余：200次')
})

for (const os of ['android', 'ios'] as const) {
  test.describe(`the installed app on ${os}`, () => {
    test.use({ os })

    test('leads to WeChat through a hidden page, which is closed after the payment', async ({
      app,
      phone,
    }) => {
      await openShop(app)
      await order(app)
      const url = expect.stringMatching(/^http.*\/pay\//)
      await app.tap('支付')
      await expect(app.dialog).toContainText('是否付款成功？')
      expect(phone.calls('CapgoInAppBrowser.openWebView')).toEqual([
        { url, headers: { Referer: payReferer }, hidden: true },
      ])
      await phone.report('customSchemeIntercepted', { url: 'weixin://wap/pay', opened: false })
      await expect(app.toast).toContainText('请安装后重试')
      expect(phone.calls('CapgoInAppBrowser.close')).toEqual([])
      await app.tap('否')
      await expect.poll(() => phone.calls('CapgoInAppBrowser.close')).toEqual([{ id: 'hidden' }])

      await app.screen.getByRole('radio', { name: '支付宝支付' }).click()
      await app.tap('支付')
      await app.tap('否')
      expect(phone.calls('AppLauncher.openUrl')).toEqual([{ url }])
    })
  })
}

test('an order waits among the unpaid ones; one that another has paid or cancelled shows it', async ({
  app,
  server,
}) => {
  await openShop(app)
  await order(app)
  await app.tap('返回')
  await app.tap('关闭')
  await expect(app.screen.getByRole('region', { name: '待支付订单' })).toContainText(/剩余时间29分\d+秒/)
  await app.tap('去支付')
  await expect(app.heading('支付订单')).toBeVisible()
  for (const order of server.world.orders.slice(0, 1)) order.state = 'paid'
  await app.tap('支付')
  await app.confirm('该订单已支付')
  await expect(app.heading('订单详情')).toBeVisible()
  await app.reload()
  await expect(app.heading('订单详情')).toBeVisible()
  await expect(app.button('支付')).toHaveCount(0)
  await expect(app.screen).toContainText('实付')

  for (const order of server.world.orders.slice(0, 1)) order.state = 'cancelled'
  await app.reload()
  await expect(app.screen).toContainText('已取消')
  await expect(app.screen).not.toContainText('实付')
})

test('a slow network still opens the pay page; a refused coupon and a user who has left open none, and leave no tab', async ({
  app,
  page,
  server,
  os,
}) => {
  test.skip(os !== undefined, 'An installed app has no tabs')
  test.slow()
  await openShop(app)
  await order(app)
  server.spoil('/api/order/validCoupon', { refuse: { code: 0, msg: '优惠券已失效' } })
  await app.tap('支付')
  await app.confirm('优惠券已失效')
  await expect.poll(() => page.context().pages()).toHaveLength(1)

  server.spoil('/api/order/validCoupon', { delay: 8000 })
  const opened = page.waitForEvent('popup')
  await app.tap('支付')
  await expect((await opened).getByText('￥30.00')).toBeVisible({ timeout: 15_000 })
  expect(await (await opened).evaluate(() => document.referrer)).toBe(server.url)
  expect(await (await opened).evaluate(() => window.opener === null)).toBe(true)
  await (await opened).close()
  await app.tap('否')

  server.spoil('/api/order/validCoupon', { delay: 2000 })
  const empty = page.waitForEvent('popup')
  await app.tap('支付')
  const closed = (await empty).waitForEvent('close')
  await app.goBack()
  await closed
  await app.expectPage('mine/invoice')
})

test('the end of the window is told once and leads back one page, but never over a payment', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  await page.clock.install()
  await openShop(app)
  const wait = async () => {
    const now = (await page.evaluate(() => Date.now())) + 31 * 60_000
    server.world.now = () => now
    await page.clock.fastForward('31:00')
  }
  const meanwhile = {
    async watching() {
      await wait()
    },
    async paying() {
      await app.tap('支付')
      await expect(app.dialog).toContainText('是否付款成功？')
      await wait()
      await expect(app.dialog).toHaveCount(1)
      await app.tap('否')
    },
    async away() {
      await setHidden(page, true)
      await wait()
      await setHidden(page, false)
    },
  }
  for (const pass of Object.values(meanwhile)) {
    await order(app)
    await pass()
    await app.confirm('订单已超时，请重新下单')
    await app.expectPage('mine/invoice')
    await expect(app.dialog).toHaveCount(0)
    await app.tap('关闭')
  }
  await app.tap('订单记录')
  await app.screen.getByRole('article').first().getByRole('button', { name: '已取消' }).click()
  await app.confirm('订单超时已关闭，请重新下单')
  await expect(app.heading('全部订单')).toBeVisible()
})

test('an invoice goes out by e-mail and by post; what is missing is named, and a refusal keeps what was typed', async ({
  app,
  server,
}) => {
  test.slow()
  await openShop(app)
  await app.tap('订单记录')
  const bought = app.screen.getByRole('article').filter({ hasText: '短信套餐' })
  await bought.getByRole('button', { name: '申请开票' }).click()
  await app.tap('申请发票')
  await app.confirm('请正确填写【发票抬头】')
  await app.row('发票抬头').click()
  await app.tap('添加开票信息')
  await app.field('公司名称').fill('第一分')
  await app.row('91330110MA00000012').click()
  await expect(app.field('纳税人识别号')).toHaveValue('91330110MA00000012')
  await app.tap('保存')
  await app.row('第一分公司 91330110MA00000012').click()
  await app.field('电子邮箱').fill('zhou@example.com')
  await app.field('手机号码').fill(master.phone)
  server.spoil('/api/invoice/open', { refuse: { code: 0, msg: '系统繁忙' } })
  await app.tap('申请发票')
  await app.confirm('系统繁忙')
  await expect(app.field('电子邮箱')).toHaveValue('zhou@example.com')
  await app.button('申请发票').dblclick()
  await expect(bought.first()).toContainText('发票申请中')
  expect(server.world.invoiceTitles).toHaveLength(2)
  expect(server.world.serviceInvoices.at(-1)).toMatchObject({ cents: 800, request: { type: 2 } })

  server.world.serviceInvoices.pop()
  await app.tap('返回')
  await app.tap('订单记录')
  await bought.getByRole('button', { name: '申请开票' }).click()
  await app.row('发票类型').click()
  await app.tap('纸质发票')
  await app.tap('确定')
  await app.row('发票抬头').click()
  await app.row('第一分公司 91330110MA00000012').click()
  await app.field('收件人').fill('林晓雯')
  await app.field('收件人电话').fill(master.phone)
  await app.field('邮寄详细地址').fill('云杉路88号')
  await app.tap('申请发票')
  await app.confirm('请正确填写【邮寄地址】')
  await app.chooseRegion('邮寄地址', '浙江省', '宁波市', '北仑区')
  await app.tap('申请发票')
  await expect(bought.first()).toContainText('发票申请中')
  expect(server.world.serviceInvoices.at(-1)?.request).toMatchObject({
    type: 1,
    user_region: [{ name: '浙江省' }, { name: '宁波市' }, { name: '北仑区' }],
  })
})

test('a message leads to the shop of its own company, which has a cart of its own', async ({
  app,
  server,
}) => {
  for (const held of server.world.memberships)
    if (held.userId === master.id && !held.isMaster) held.roleIds.push('401')
  const url = [{ title: '去续费', url: '/pages/mine/invoice', company_name: '澄江' }]
  sendSystemMessage(server.world, master.id, { title: '', content: '到期', company_id: CHENGJIANG, url })
  await openShop(app)
  await app.tap('点击续费')
  await app.tap('加入购物车')
  await expect(app.button('购物车，1件')).toBeVisible()
  for (const [link, question, company, cart] of [
    ['去续费', '是否切换到【澄江】进行续费？', '澄江市政工程有限公司', '购物车'],
    ['立即续费', '是否切换到该公司进行续费？', '青岭建设工程有限公司', '购物车，1件'],
  ] as const) {
    await app.tap('返回')
    await app.tap(link)
    await app.confirm(question)
    await expect(app.screen).toContainText(company)
    await expect(app.button(cart)).toBeVisible()
  }
})

test('a price that has risen since the cart was filled is agreed to first', async ({ app, page, server }) => {
  await openShop(app)
  await app.tap('点击续费')
  await app.tap('加入购物车')
  await app.tab('增值服务').click()
  await good(app, '短信套餐').getByRole('button', { name: '购买套餐' }).click()
  await app.tap('加入购物车')
  await page.evaluate(() => {
    for (const [key, cart] of Object.entries<string>(localStorage))
      if (key.startsWith('cart')) localStorage.setItem(key, cart.replaceAll('1999.90', '999.90'))
  })
  await app.reload()
  await app.tap('购物车，2件')
  await app.screen.getByRole('checkbox', { name: '解决方案' }).click()
  await expect(app.screen).toContainText('合计：￥999.90')
  await app.tap('结算')
  await expect(app.dialog).toContainText('现合计￥1,999.90')
  await app.tap('取消')
  await expect(app.screen).toContainText('合计：￥1,999.90')
  expect(server.requests('/api/order/create')).toEqual([])
  await app.tap('结算')
  await app.expectPage('mine/invoicePay')
  // What was not ticked is not ordered.
  await expect(app.screen).toContainText('共1件')
})

test('what was paid in the other tab shows as paid, whatever the user says, and however bad the network is', async ({
  app,
  os,
  page,
}) => {
  test.slow()
  await page.clock.install()
  await openShop(app)
  const startPaying = async () => {
    const opened = page.waitForEvent('popup')
    await app.tap('支付')
    await expect(app.dialog).toContainText('是否付款成功？')
    return opened
  }
  const pay = async (payPage: Page) => {
    await payPage.getByRole('button', { name: '付款' }).click()
    await expect(payPage.getByText('付款成功')).toBeVisible()
    await payPage.close()
  }

  await order(app)
  await pay(await startPaying())
  const wait = (time: string) => page.clock.fastForward(time)
  // The app goes on asking by itself, so the order stays out of reach until the user tries to pay once more.
  await page.route('**/api/order/detail*', (route) => route.abort())
  await app.tap('否')
  await app.confirm('网络连接失败')
  await wait('31:00')
  await app.confirm('网络连接失败')
  await expect(app.dialog).toHaveCount(0)
  await app.tap('支付')
  await expect(app.dialog).toContainText('该订单已支付')
  await page.unroute('**/api/order/detail*')
  await app.confirm('该订单已支付')
  await expect(app.heading('订单详情')).toBeVisible()
  await expect(app.button('支付')).toHaveCount(0)

  await app.tap('返回')
  await app.tap('关闭')
  await order(app)
  await app.tap('返回')
  await app.tap('关闭')
  await app.tap('订单记录')
  const newest = app.screen.getByRole('article').first()
  await newest.getByRole('button', { name: '待付款' }).click()
  const payPage = await startPaying()
  await (os === 'ios' ? app.tap('否') : app.goBack())
  await expect(app.dialog).toBeHidden()
  await app.goBack()
  await expect(newest).toContainText('待付款')
  await setHidden(page, true)
  await pay(payPage)
  await setHidden(page, false)
  await expect(newest).toContainText('已成交')
})

for (const [place, minutes] of [
  ['that is 40 minutes fast', 40],
  ['in Europe', -420],
] as const)
  test(`a phone ${place} can pay for its order, which it calls open as long as the server does`, async ({
    app,
    page,
    server,
  }) => {
    await page.clock.install({ time: Date.now() + minutes * 60_000 })
    await openShop(app)
    await order(app)
    await expect.poll(() => server.requests('/api/order/detail').length).toBe(minutes > 0 ? 2 : 1)
    await expect(app.screen).not.toContainText('剩余')
    await app.goBack()
    await app.tap('关闭')
    await expect(app.screen.getByRole('region', { name: '待支付订单' })).toContainText('身份证识别')
    await app.tap('订单记录')
    await app.screen.getByRole('article').first().getByRole('button', { name: '待付款' }).click()
    const opened = page.waitForEvent('popup')
    await app.tap('支付')
    await expect((await opened).getByText('￥30.00')).toBeVisible()
    await expect(app.dialog).toHaveCount(1)
  })

test('a coupon is for administrators; an activity learns who the member is, and a script opens nothing', async ({
  app,
  page,
  server,
}) => {
  for (const activity of server.world.activities.slice(1, 2))
    activity.custom_url = 'javascript:parent.broken()'
  await app.startAs(foreman)
  await app.openFromMe('活动中心')
  await app.row('年终续费').click()
  const activity = page.frameLocator('iframe')
  await expect(activity.getByText(`会员 ${foreman.id}，手机 ${foreman.phone}`)).toBeVisible()
  await app.tap('返回')
  await app.row('安全知识竞赛').click()
  await expect(app.screen).toContainText('活动页面无法打开')
  await app.tap('返回')
  await app.row('春季复工').click()
  await expect(app.toast).toHaveText('活动还未开始, 敬请期待')
  await app.tap('我的卡券')
  await app.button('去使用').first().click()
  await expect(app.toast).toHaveText('您不是当前企业的管理员, 无法使用该券')
})

test.describe('inside DingTalk', () => {
  test.use({ userAgent: DINGTALK })

  test('a value-added package is bought in the marketplace, and the list is fresh afterwards', async ({
    app,
    page,
    server,
  }) => {
    server.world.memberships.find(({ userId }) => userId === foreman.id)?.roleIds.push('401')
    await app.useSettings({ device: 'double', doubleSystem: { isWrapper: false } })
    await app.open('#/pages/login/c-ponents/dingdingLogin?corpId=ding1')
    await app.tap('进入')
    await app.openFromMe('增值服务')
    await good(app, '短信套餐').getByRole('button', { name: '去购买' }).dblclick()
    await expect.poll(() => app.deviceCalls('packagePurchase')).toHaveLength(1)
    const marketplace = await page.context().newPage()
    await marketplace.goto(String((await app.deviceCalls('packagePurchase'))?.[0]?.[0]))
    await marketplace.getByRole('button', { name: '付款' }).click()
    await expect(marketplace.getByText('付款成功')).toBeVisible()
    await marketplace.close()
    await setHidden(page, true)
    await setHidden(page, false)
    await expect(good(app, '短信套餐')).toContainText('剩余：108条')
  })
})
