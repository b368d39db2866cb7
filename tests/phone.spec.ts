// The app as it is installed on a phone. What its wrapper asks of the phone is seen with its values.
import type { Locator, Page } from '@playwright/test'
import { field } from '../service/areas/applications/forms/fields.ts'
import { addFile, drawing, expense } from '../service/areas/records/seed.ts'
import { DEMO_PEOPLE, expect, openDevTools, test, type App } from './fixtures.ts'
import { decide, openTodo, openTodos, PASS, seedOnly } from './flowDriver.ts'
import { driveForms, formOf } from './formDriver.ts'
import { drawPicture } from './pictures.ts'
import type { PhoneOs } from './playedPhone.ts'

const { foreman, manager, master } = DEMO_PEOPLE
const CONTACTS = [
  { name: { display: '李工' }, phones: [{ number: '137 0000 1002' }, { number: '057188880002' }] },
  { name: { display: '陈师傅' }, phones: [{ number: '13700001001' }] },
]
const APP_SETTINGS = [{ optionAndroid: 'application_details', optionIOS: 'app' }]

async function openContacts(app: App) {
  await app.startAs(master)
  await app.openFromMe('通讯录')
  await app.row('邀请成员加入').click()
  await app.tap('短信邀请')
}

const lock = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })

/** Unlike a page that closes, an app that the phone ends can write nothing down. */
async function endApp(page: Page) {
  await page.evaluate(() => {
    Storage.prototype.setItem = Storage.prototype.removeItem = () => undefined
  })
  await page.close()
}

/** The page's clock must have been installed. */
async function pressLong(page: Page, element: Locator) {
  await element.click({ trial: true })
  const { x = 0, y = 0, width = 0, height = 0 } = (await element.boundingBox()) ?? {}
  const devTools = await openDevTools(page)
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await page.clock.fastForward(1000)
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await devTools.detach()
}

for (const os of ['android', 'ios'] satisfies PhoneOs[]) {
  const isAndroid = os === 'android'

  test.describe(`on ${os}`, () => {
    test.use({ os })

    test('somebody signs in and sends a purchase with a row and a photo, which is passed', async ({
      app,
      otherApp,
      page,
      server,
    }) => {
      test.slow()
      const forms = driveForms(app, page)
      server.world.messages = []
      await app.open()
      await app.fillLogin(foreman)
      await app.tap('登录')
      await app.tab('工作台').click()
      await app.tap('请选择项目')
      await app.row('望湖花园二期').click()
      await app.openApplication('采购申请')
      await forms.fillPurchase()

      const choosing = page.waitForEvent('filechooser')
      await app.tap('添加附件')
      if (isAndroid) await app.tap('拍照')
      const chooser = await choosing
      expect(await chooser.element().getAttribute('capture')).toBe(isAndroid ? 'environment' : null)
      await chooser.setFiles(await drawPicture(page, '现场.jpg', { width: 400, height: 300 }))
      await expect(app.button('删除现场')).toBeVisible()
      await app.button('发起').click()
      const card = app.screen.getByRole('article').filter({ hasText: '地库垫层' })
      await expect(card).toContainText('2850.00')

      await openTodos(otherApp, master)
      await openTodo(otherApp, '地库垫层')
      await decide(otherApp, '通过')
      await otherApp.expectPage('home/listDetail')
      expect(server.requests(PASS)).toHaveLength(1)
    })

    test('a photo goes into the album; without the right to that, the way to the settings is shown', async ({
      app,
      page,
      phone,
      server,
    }) => {
      const photo = addFile(server.world, '现场', 'png', drawing('#cfe3ff'))
      const url = 'flow/11/demo/现场.svg'
      const { bucket, files } = server.world
      bucket.objects.set(url, { content: Buffer.from(drawing('#cfe3ff')), type: 'image/svg+xml' })
      Object.assign(files.find(({ id }) => id === photo) ?? {}, { url })
      seedOnly(server, { ...expense('加油费', '车辆费', '420.00', [photo]), by: foreman.id })
      await page.clock.install()
      await app.startAs(foreman)
      await app.openRecords('费用报销')
      await app.tap('打开现场')

      async function save() {
        await pressLong(page, page.getByRole('dialog', { name: '图片预览' }).locator('img'))
        await app.tap('保存图片')
      }
      await save()
      await expect(app.toast).toHaveText('保存成功')
      // An iPhone takes no Chinese letters.
      const path = expect.stringMatching(/^http:[!-~]+\.svg$/)
      expect(phone.calls('Media.savePhoto')).toEqual([
        isAndroid ? { path, albumIdentifier: '/storage/media/Quenvoro' } : { path },
      ])

      phone.answers['Media.savePhoto'] = { error: { message: '', code: 'downloadError' } }
      await save()
      await expect(app.toast).toHaveText('图片保存失败')
      phone.answers['Media.savePhoto'] = { error: { message: '', code: 'accessDenied' } }
      await save()
      await expect(app.dialog).toContainText('您没有开启相册权限')
      await app.tap('去开启')
      await expect.poll(() => phone.calls('NativeSettings.open')).toEqual(APP_SETTINGS)
    })

    test('a punch takes the position of the satellites, and is felt', async ({
      app,
      page,
      phone,
      server,
    }) => {
      // No group tells this foreman when to work.
      for (const plan of server.world.attendPlans) plan.groups = []
      phone.answers['Geolocation.requestPermissions'] = { location: 'denied' }
      await app.startAs(foreman)
      await app.openApplication('考勤打卡')
      await expect(app.dialog).toContainText('您没有开启定位权限')
      expect(phone.calls('Geolocation.requestPermissions')).toEqual([{ permissions: ['location'] }])
      await app.tap('去开启')
      await expect.poll(() => phone.calls('NativeSettings.open')).toEqual(APP_SETTINGS)

      phone.answers['Geolocation.requestPermissions'] = { location: 'granted' }
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      await app.row(/打卡 ?\d\d:\d\d:\d\d/).click()
      await expect(app.screen).toContainText('云杉路88号')
      await app.row(/打卡 ?\d\d:\d\d:\d\d/).click()
      await expect.poll(() => phone.calls('Haptics.vibrate')).toEqual([{ duration: 400 }])
      const [punch] = server.requests('/application/attend/clock')
      expect(punch?.fields).toMatchObject({
        latitude: expect.closeTo(30.2746, 4),
        longitude: expect.closeTo(120.0227, 4),
      })
    })

    test('an invitation goes to several contacts', async ({ app, phone }) => {
      phone.answers['Contacts.getContacts'] = { contacts: CONTACTS }
      phone.answers['Contacts.requestPermissions'] = { contacts: 'prompt-with-rationale' }
      await openContacts(app)
      await expect(app.screen).toContainText('通讯录暂无联系人')
      await app.tap('允许读取通讯录')
      await expect.poll(() => phone.calls('NativeSettings.open')).toEqual(APP_SETTINGS)
      phone.answers['Contacts.requestPermissions'] = { contacts: 'granted' }
      await app.lockAndUnlock()
      for (const name of ['陈师傅', '李工']) await app.checkbox(name).click()
      await app.tap('确定')
      await expect.poll(() => phone.calls('AppLauncher.openUrl')).toHaveLength(1)
      const [start = '', text = ''] = String(phone.calls('AppLauncher.openUrl')[0]?.url).split('body=')
      const to = '13700001001,13700001002'
      expect(start).toBe(isAndroid ? `sms:${to}?` : `sms:/open?addresses=${to}&`)
      expect(decodeURIComponent(text)).toContain('青岭建设工程有限公司')

      phone.answers['AppLauncher.openUrl'] = { completed: false }
      await app.tap('确定')
      await expect(app.toast).toContainText('请安装后重试')
    })
  })
}

test.describe('an Android phone', () => {
  test.use({ os: 'android' })

  test('may end the app behind the camera, and what was entered comes back', async ({
    app,
    otherTab,
    page,
  }) => {
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    await app.field('采购事由').fill('地库垫层')
    await lock(page)
    await endApp(page)
    await otherTab.open()
    await expect(otherTab.field('采购事由')).toHaveValue('地库垫层')
    await otherTab.tap('返回')
    await otherTab.confirm('是否放弃本次操作')
    await otherTab.open()
    await otherTab.expectPage('index')
  })

  test('may end the app while it is locked, and asks only for the files that have not arrived', async ({
    app,
    otherTab,
    page,
    server,
  }) => {
    const REGISTER = '/oss/file/save'
    Object.assign(formOf(server, '采购申请'), {
      condition_field: [],
      table_field: [field('File', 'files', '附件')],
    })
    let arrive!: () => void
    server.spoil(REGISTER, { refuse: { code: 0, msg: '系统繁忙' } })
    server.spoil(REGISTER, { delay: new Promise<void>((resolve) => (arrive = resolve)) })
    server.spoil(REGISTER, { delay: new Promise(() => {}) })
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    await app.tap('添加附件')
    await driveForms(app, page).chooseFiles('选择文件', '甲.pdf', '乙.pdf', '丙.pdf')
    await expect.poll(() => server.requests(REGISTER)).toHaveLength(3)
    const [refused, arrived, late] = server
      .requests(REGISTER)
      .map(({ fields }) => /[甲乙丙]/.exec(JSON.stringify(fields))?.[0] ?? '')
    await lock(page)
    const isAskedFor = (name = '') =>
      page.evaluate((file) => JSON.stringify(localStorage).includes(file), `${name}.pdf`)
    expect(await isAskedFor(arrived)).toBe(true)
    arrive()
    await expect.poll(() => isAskedFor(arrived)).toBe(false)
    await endApp(page)

    await otherTab.open()
    const unsent = [refused, late].sort().join('|')
    await expect(otherTab.dialog).toContainText(
      new RegExp(`重新选择：\\s*(${unsent}).pdf\\s*(${unsent}).pdf`),
    )
    await otherTab.tap('确认')
    await expect(otherTab.row(/^删除[甲乙丙]$/)).toHaveAccessibleName(`删除${arrived ?? ''}`)
  })

  test('may end the app while it is locked, and asks again for a photo whose invoice no form holds yet', async ({
    app,
    otherTab,
    page,
    server,
  }) => {
    const READ = '/application/ticket/ocr'
    const photo = await drawPicture(page, 'invoice.jpg', { width: 600, height: 400 })
    let arrive!: () => void
    server.spoil(READ, { delay: new Promise<void>((resolve) => (arrive = resolve)) })
    await app.startAs(manager)
    await app.openApplication('材料发票')
    await app.tap('拍照识别')
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), app.tap('从相册中选')])
    await chooser.setFiles(photo)
    await app.tap('确定')
    await expect.poll(() => server.requests(READ)).toHaveLength(1)
    await lock(page)
    const mask = page.getByText('正在上传中...')
    await expect(mask).toBeVisible()
    arrive()
    await expect(mask).toBeHidden()
    await endApp(page)
    await otherTab.open()
    await expect(otherTab.dialog).toContainText('invoice.jpg')
  })

  test('that does not let the app use the camera says so, and leads to the switch', async ({
    app,
    page,
    phone,
  }) => {
    phone.answers['CapgoInAppBrowser.checkPermissions'] = { camera: 'denied' }
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    await app.tap('添加附件')
    await Promise.all([page.waitForEvent('filechooser'), app.tap('拍照')])
    await page.locator('input[type=file]').dispatchEvent('cancel')
    await expect(page.getByText('您没有开启相机权限')).toBeVisible()
    await app.tap('去开启')
    await expect.poll(() => phone.calls('NativeSettings.open')).toEqual(APP_SETTINGS)
  })

  test('whose location is off leads to its switch, where no service of Google offers to turn it on', async ({
    app,
    phone,
  }) => {
    phone.answers['Geolocation.requestPermissions'] = { error: { message: '', code: 'OS-PLUG-GLOC-0007' } }
    phone.answers['Geolocation.getCurrentPosition'] = { error: { message: '', code: 'OS-PLUG-GLOC-0010' } }
    await app.startAs(foreman)
    await app.openApplication('考勤打卡')
    await expect(app.dialog).toContainText('定位服务已关闭')
    await app.tap('去开启')
    await expect.poll(() => phone.calls('NativeSettings.openAndroid')).toEqual([{ option: 'location' }])
  })

  test('has a back key that closes a sheet, then the page, and leaves the app from the main page', async ({
    app,
    phone,
  }) => {
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    await app.tap('添加附件')
    await expect(app.button('拍照')).toBeVisible()
    await phone.pressBack()
    await expect(app.button('拍照')).toBeHidden()
    await phone.pressBack()
    await expect(app.heading('上传附件')).toBeHidden()
    await phone.pressBack()
    await app.expectPage('index')
    expect(phone.calls('App.exitApp')).toEqual([])
    await phone.pressBack()
    await expect.poll(() => phone.calls('App.exitApp')).toHaveLength(1)
  })
})

test.describe('an iPhone', () => {
  test.use({ os: 'ios' })

  test('closes a page with a swipe, but no dialog', async ({ app }) => {
    await app.startAs(foreman)
    await app.openApplication('采购申请')
    await app.field('采购事由').fill('地库垫层')
    await app.goBack()
    await expect(app.dialog).toContainText('是否放弃本次操作')
    await app.goBack()
    await app.confirm('是否放弃本次操作')
    await app.expectPage('index')
  })
})
