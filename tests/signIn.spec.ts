import type { Fault } from '../service/testServer.ts'
import { DEMO_PASSWORD, DEMO_PEOPLE, expect, test } from './fixtures.ts'

const { master, storekeeper, newcomer } = DEMO_PEOPLE
const LOGIN = '/api/auth/login'

test('reads the agreements, agrees in the pop-up, signs in by password and out again', async ({
  app,
  page,
  server,
}) => {
  const seen: string[] = []
  page.on('request', (request) => seen.push(request.url()))
  page.on('framenavigated', (frame) => seen.push(frame.url()))
  page.on('console', (message) => seen.push(message.text()))

  await app.open()
  await app.field('手机号码').fill(`+86 ${master.phone}`)
  await app.field('密码').fill(DEMO_PASSWORD)
  await app.tap('登录')
  await page.getByRole('dialog').getByRole('button', { name: '《用户服务协议》' }).click()
  await expect(app.heading('Quenvoro服务协议')).toBeVisible()
  await expect(app.screen).toContainText('请勿将账号转借他人')
  await app.tap('返回')
  await app.tap('不同意')
  expect(server.requests(LOGIN)).toEqual([])

  await app.tap('登录')
  await app.tap('同意并登录')
  await expect(app.toast).toHaveText('登录成功')
  await expect(app.button('青岭建设工程有限公司')).toBeVisible()
  const [token = ''] = server.world.sessions.keys()

  await app.reload()
  await app.tab('我的').click()
  await app.tap('设置')
  await app.tap('退出登录')
  await app.tap('确认')
  await expect(app.field('手机号码')).toHaveValue(master.phone)
  await expect(page.getByRole('checkbox')).not.toBeChecked()
  expect(server.world.sessions.size).toBe(0)
  expect(seen.filter((text) => text.includes(DEMO_PASSWORD) || text.includes(token))).toEqual([])
})

test('signs in by SMS code, after a look at the other mode', async ({ app, server }) => {
  await app.open()
  await app.fillLogin(storekeeper, 'half')
  await app.tap('验证码登录')
  await app.button('获取验证码').dblclick()
  await expect(app.screen).toContainText(/\ds后再次获得/)
  await app.tap('使用密码登录')
  await app.tap('验证码登录')
  await expect(app.button('获取验证码')).toBeHidden()

  const code = server.world.smsCodes.get(storekeeper.phone)?.code ?? ''
  await app.field('验证码').fill(code)
  await app.field('验证码').press('Enter')
  await expect(app.dialog).toContainText('当前账号没有设置密码')
  await app.tap('取消')
  await app.expectSignedIn(storekeeper)
  expect(server.requests('/api/sms/code')).toHaveLength(1)
  expect(server.requests(LOGIN)).toMatchObject([
    { fields: { phone: storekeeper.phone, code, password: 'half', type: 1 } },
  ])
})

test('is told why no SMS code comes', async ({ app, context }) => {
  await app.open()
  await app.tap('验证码登录')
  await app.tap('获取验证码')
  await expect(app.dialog).toContainText('请输入正确的手机号')
  await app.tap('我知道了')

  await app.field('手机号码').fill('13900000000')
  await app.tap('获取验证码')
  await expect(app.dialog).toContainText('当前手机号码暂未注册，点击前往注册账号')
  await app.tap('取消')

  await context.setOffline(true)
  await app.tap('获取验证码')
  await expect(app.dialog).toContainText('网络连接失败')
})

test('whoever finds the registration loaded anew after reading its code is not sent another', async ({
  app,
  server,
}) => {
  await app.open()
  await app.tap('验证码登录')
  await app.field('手机号码').fill('13900000000')
  await app.tap('获取验证码')
  await app.dialog.getByRole('button', { name: '注册' }).click()
  await expect(app.screen).toContainText('后再次获得')
  const sent = server.requests('/api/sms/code').length
  const password = app.screen.getByLabel('密码长度8~16位')
  await password.fill('First1234')
  await app.reload()
  await expect(app.button('获取验证码')).toBeVisible()
  await expect(app.field('手机号码')).toHaveValue('13900000000')
  await expect(password).toHaveValue('')
  expect(server.requests('/api/sms/code')).toHaveLength(sent)
})

test('a password against the rule closes the pop-up and sends nothing; clearing keeps the keyboard', async ({
  app,
  server,
}) => {
  await app.open()
  await app.field('手机号码').fill(master.phone)
  await app.field('密码').fill('short')
  await app.tap('登录')
  await app.tap('同意并登录')
  await expect(app.dialog).toContainText('密码长度不可少于8位')
  await app.tap('确认')
  await expect(app.button('同意并登录')).toBeHidden()
  expect(server.requests(LOGIN)).toEqual([])

  await app.touch(app.field('密码'))
  await app.button('清除').tap()
  await expect(app.field('密码')).toHaveValue('')
  await expect(app.field('密码')).toBeFocused()
})

const FAILURES: {
  name: string
  text: string
  password?: string
  fault?: Fault
  isOffline?: true
  wait?: string
}[] = [
  { name: 'a wrong password', password: 'Wrong12345', text: '手机号或密码错误' },
  { name: 'no network', isOffline: true, text: '网络连接失败，请检查网络后重试' },
  {
    name: 'a broken connection',
    fault: { drop: true, afterEffect: true },
    text: '网络连接失败，请检查网络后重试',
  },
  {
    name: 'a time-out',
    fault: { delay: new Promise(() => undefined) },
    wait: '01:00',
    text: '网络请求超时，请稍后重试',
  },
  { name: 'a garbled answer', fault: { garble: true }, text: '请求响应错误！' },
]

for (const { name, text, password = DEMO_PASSWORD, fault, isOffline = false, wait } of FAILURES) {
  test(`${name} gives one dialog, keeps what was typed, and the next try works`, async ({
    app,
    page,
    server,
  }) => {
    await page.clock.install()
    await app.open()
    await app.fillLogin(newcomer, password)
    if (fault) server.spoil(LOGIN, fault)
    await page.context().setOffline(isOffline)
    await app.tap('登录')
    if (wait) {
      await expect.poll(() => server.requests(LOGIN)).toHaveLength(1)
      await page.clock.fastForward(wait)
    }
    await expect(app.dialog).toContainText(text)
    await app.tap('确认')
    await expect(app.field('手机号码')).toHaveValue(newcomer.phone)
    await expect(app.field('密码')).toHaveValue(password)

    await page.context().setOffline(false)
    await app.field('密码').fill(DEMO_PASSWORD)
    await app.tap('登录')
    await expect(app.screen).toContainText('请加入(创建)企业')
  })
}

test('a double tap and an impatient Enter send one request', async ({ app, server }) => {
  let answer!: () => void
  server.spoil(LOGIN, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await app.open()
  await app.fillLogin(master)
  await app.button('登录').dblclick()
  await app.field('密码').press('Enter')
  answer()
  await app.expectSignedIn(master)
  expect(server.requests(LOGIN)).toHaveLength(1)
})

test('an agreement that could not be fetched can be asked for again', async ({ app, server }) => {
  server.spoil('/api/index/system', { refuse: { code: 500, msg: '服务器繁忙' } })
  await app.open()
  await app.tap('《隐私政策》')
  await expect(app.dialog).toContainText('服务器繁忙')
  await app.tap('确认')
  await app.tap('重试')
  await expect(app.heading('一、我们收集哪些信息')).toBeVisible()
})
