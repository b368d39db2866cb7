import { addShipment, addSupplyOrder, outsiderLinks } from '../service/areas/outsiders/seed.ts'
import { repeal } from '../service/areas/records/runFlow.ts'
import type { TestServer } from '../service/testServer.ts'
import { dateText } from '../src/lib/time.ts'
import { DEMO_PEOPLE, DINGTALK, expect, test, type App } from './fixtures.ts'
import { driveForms } from './formDriver.ts'
import { qrPicture } from './pictures.ts'

const { manager, foreman, clerk } = DEMO_PEOPLE
const REPLY = '/application/reply/save'
const SHIPMENT = '/application/supply/save'
const OFFICE_ONLY = ['/ms/msg/lists', '/api/user/info']

function linkTo(server: TestServer, name: 'complaint' | 'supply') {
  const [reply = '', supply = ''] = Object.values(outsiderLinks(server.world))
  return (name === 'complaint' ? reply : supply).slice(1)
}

const pictures = (app: App) => app.screen.getByRole('button', { name: /^查看第\d张$/ })

for (const isSignedIn of [false, true]) {
  test(`a complaint is answered once, whatever fails on the way, signed ${isSignedIn ? 'in' : 'out'}`, async ({
    app,
    otherApp,
    page,
    server,
  }) => {
    test.slow()
    const seen = (path: string) => server.requests(path)
    // Nobody here has an app to renew, so no offer comes between.
    server.world.appVersions = [{ version: '1.10.0', url: '' }]
    if (isSignedIn) await app.storeSession(foreman)
    await app.open(linkTo(server, 'complaint'))
    await expect(app.screen).toContainText('运输车辆带泥上路')
    await expect(pictures(app)).toHaveCount(2)

    await app.field('整改回复内容').fill('已增设洗车台，并安排专人清扫。')
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      app.tap('添加图片').then(() => app.tap('选择图片')),
    ])
    const photo = { mimeType: 'image/gif', buffer: qrPicture('修补后') }
    const tooLarge = { name: '4.gif', mimeType: 'image/gif', buffer: Buffer.alloc(10 * 1024 * 1024 + 1) }
    await chooser.setFiles([...['1.gif', '2.gif', '3.gif'].map((name) => ({ name, ...photo })), tooLarge])
    await expect(app.toast).toHaveText('图片大小不能超过10MB')
    await expect(pictures(app)).toHaveCount(5)

    server.spoil('bucket POST', { drop: true })
    await app.tap('添加图片')
    await app.choosePicture('选择图片', photo.buffer)
    await expect(app.screen).toContainText('picture.gif上传失败')
    server.spoil(REPLY, { refuse: { code: 0, msg: '系统繁忙' } })
    server.spoil(REPLY, { drop: true })
    await app.button('提交回复').dblclick()
    await app.confirm('系统繁忙')
    await expect(app.field('整改回复内容')).toHaveValue('已增设洗车台，并安排专人清扫。')
    await app.button('提交回复').dblclick()
    await expect(app.button('提交回复')).toBeHidden()
    await expect(app.screen).toContainText('已增设洗车台')
    await expect(pictures(app)).toHaveCount(6)

    expect(seen(REPLY)).toHaveLength(3)
    const own = [REPLY, '/api/companyApplicationH5/edit', '/oss/file_out/save', '/oss/upload/index'].flatMap(
      seen,
    )
    expect(own.filter(({ token }) => token)).toEqual([])
    expect(OFFICE_ONLY.flatMap(seen)).toEqual([])

    // On a busy machine, the clerk would be offered the newer app before the next tap.
    server.world.appVersions = []
    await otherApp.startAs(clerk)
    await otherApp.openRecords('投诉登记')
    await expect(otherApp.screen.getByRole('article').first()).toContainText('已增设洗车台')
  })
}

test('a complaint that is voided while somebody answers it takes no answer, and its page says why', async ({
  app,
  server,
}) => {
  const reason = '该投诉已作废，无需回复'
  await app.open(linkTo(server, 'complaint'))
  await app.field('整改回复内容').fill('已修补')
  const complaint = server.world.records.find(({ main }) => main.tousuneirong === '运输车辆带泥上路')
  if (complaint) repeal(server.world, complaint)
  await app.tap('提交回复')
  await app.confirm(reason)
  await expect(app.screen).toContainText(reason)
  await expect(app.button('提交回复')).toBeHidden()
  expect(complaint).not.toHaveProperty('reply')
})

test('a half-written answer survives a reload, and Back and "重置" ask before they drop it', async ({
  app,
  server,
}) => {
  await app.open(linkTo(server, 'complaint'))
  await app.field('整改回复内容').click()
  await app.field('整改回复内容').fill('写了一半')
  await app.reload()
  await expect(app.field('整改回复内容')).toHaveValue('写了一半')
  await app.goBack()
  await expect(app.dialog).toContainText('是否放弃本次操作')
  await app.tap('取消')
  await app.tap('重置')
  await app.tap('取消')
  await expect(app.field('整改回复内容')).toHaveValue('写了一半')
  await app.tap('重置')
  await app.confirm('确认清空吗？')
  await expect(app.field('整改回复内容')).toBeEmpty()
})

for (const link of [
  'h5CorrectiveReply?data={"id":{},"ca_id":"1"}',
  'h5CorrectiveReply',
  'h5CorrectiveSupply?state=constructor&id=1&ca_id=1',
  'h5CorrectiveSupply?state=supply&data=[',
]) {
  test(`the link ${link} says that it is no use`, async ({ app, server }) => {
    await app.open(`#/pages/custom/${link}`)
    await expect(app.screen).toContainText('链接无效')
    expect(server.requests('/api/companyApplicationH5/edit')).toEqual([])
  })
}

test('a supplier picks, changes and deletes ordered materials, sends once, and the office takes them into stock', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  server.world.messages = []
  await otherApp.startAs(manager)

  const forms = driveForms(app, page)
  const row = (name: string) => app.screen.getByRole('article').filter({ hasText: name })
  await app.open(linkTo(server, 'supply'))
  await expect(app.screen).toContainText('￥195,870.00')
  await app.tap('开始发货')
  await app.tap('新增发货明细')
  await forms.pick('选择材料', 'C30', '确定')
  await expect(app.field('材料名称')).toHaveValue('商品混凝土 C30')
  await app.field('数量').fill('20')
  await app.field('规格型号').fill('C30 P8')
  await expect(app.field('金额')).toHaveValue('9300.00')
  await app.reload()
  await expect(app.field('规格型号')).toHaveValue('C30 P8')
  await app.button('保存并继续添加').dblclick()
  await expect(app.field('材料名称')).toBeEmpty()
  for (const material of ['膨胀剂', 'C35']) {
    await forms.pick('选择材料', material, '确定')
    await app.tap(material === 'C35' ? '保存' : '保存并继续添加')
  }
  await expect(app.screen.getByRole('article')).toHaveCount(3)

  await row('膨胀剂').getByRole('button').first().click()
  await forms.pick('材料分类', '水泥')
  await app.tap('保存')
  await app.tap('删除商品混凝土 C35')
  await app.confirm('确认删除吗？')
  await expect(app.field('发货金额')).toHaveValue('16970')
  await app.field('发货金额').fill('16900')
  server.spoil(SHIPMENT, { refuse: { code: 0, msg: '系统繁忙' } })
  await app.tap('确认发货')
  await app.confirm('系统繁忙')
  await app.button('确认发货').dblclick()
  await expect(app.screen.getByRole('heading', { name: '已发记录' })).toBeVisible()
  await expect(app.row('16,900.00')).toBeVisible()
  expect(server.requests(SHIPMENT)).toHaveLength(2)
  expect(server.requests(SHIPMENT)[1]).toMatchObject({
    token: '',
    fields: {
      fahuojine: '16900.00',
      detail: [
        { cailiaomingcheng: '商品混凝土 C30', guigexinghao: 'C30 P8', shuliang: '20.00', jine: '9300.00' },
        { cailiaomingcheng: '膨胀剂', cailiaofenlei: '水泥', id: '', company_id: '11' },
      ],
    },
  })
  await app.goBack()
  await expect(app.button('确认发货')).toBeVisible()
  await expect(app.screen.getByRole('article')).toHaveCount(0)
  for (const path of ['/api/dict/list', '/api/companyApplication/verify', '/api/systemSource/source'])
    expect(server.requests(path)).toEqual([])
  expect(server.requests('/api/dict_h5/list')[0]?.token).toBe('')

  await otherApp.row('项目消息').click()
  await otherApp.row('商品混凝土 C30已发货').click()
  await otherApp.tap('一键入库')
  await otherApp.expectPage('workbench/indexForm')
  await expect(otherApp.screen).toContainText('膨胀剂')
  // Some of it has stayed on the lorry.
  await otherApp.row('材料名称 : 商品混凝土 C30').click()
  await otherApp.field('入库数量').fill('19')
  await expect(otherApp.field('入库金额')).toHaveValue('8835.00')
  await otherApp.tap('保存')
  await otherApp.button('保存').dblclick()
  await otherApp.expectPage('home/listDetail')
  expect(server.world.records[0]?.tables.rukumingxi).toMatchObject([
    { rukushuliang: '19.00', rukujine: '8835.00' },
    { rukushuliang: '6.50' },
  ])
  // Not whoever has ordered it, three days before.
  expect(server.world.records[0]?.main).toMatchObject({ fqr: manager.username, faqirq: dateText(Date.now()) })
  await otherApp.tab('已读').click()
  await otherApp.row('商品混凝土 C30已发货').click()
  await expect(otherApp.toast).toHaveText('该发货单已入库')
  await expect(otherApp.button('返回')).toBeVisible()
  await expect(otherApp.button('一键入库')).toBeHidden()
})

test('a shipment whose page was loaded anew while it was being sent is not sent twice', async ({
  app,
  page,
  server,
}) => {
  server.world.shipments = []
  await app.open(linkTo(server, 'supply'))
  await app.tap('开始发货')
  await app.tap('新增发货明细')
  await driveForms(app, page).pick('选择材料', 'C30', '确定')
  await app.tap('保存')
  server.spoil(SHIPMENT, { delay: new Promise(() => undefined), afterEffect: true })
  await app.tap('确认发货')
  await expect.poll(() => server.requests(SHIPMENT)).toHaveLength(1)
  await app.reload()
  await app.tap('确认发货')
  await expect(app.screen).toContainText('已发')
  expect(server.world.shipments).toHaveLength(1)
})

test('sent shipments are numbered on, and one that is opened from there is only looked at', async ({
  app,
  server,
}) => {
  server.world.shipments = []
  const order = addSupplyOrder(server.world)
  for (let count = 0; count < 11; count++) addShipment(server.world, order)
  await app.storeSession(manager)
  await app.open(linkTo(server, 'supply'))
  await app.tap('已发记录')
  await expect(app.row(/^09/)).toBeVisible()
  await app.row(/^10/).scrollIntoViewIfNeeded()
  await expect(app.row(/^11/)).toBeVisible()
  await app.row(/^10/).click()
  await expect(app.screen).toContainText('4 车，每车 12 方')
  await expect(app.button('一键入库')).toBeHidden()

  repeal(server.world, order)
  await app.open(linkTo(server, 'supply'))
  await expect(app.screen).toContainText('该供货单已作废，请勿发货')
  await expect(app.button('开始发货')).toBeHidden()
})

test('nothing is fetched ahead for an outsider but what their page leads to', async ({
  app,
  page,
  server,
}) => {
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  // The start asks once more for the files that change with a release.
  const scripts = () => new Set(asked.filter((url) => url.endsWith('.js')))
  await app.open(linkTo(server, 'complaint'))
  await expect(app.button('提交回复')).toBeVisible()
  const needed = scripts()
  // This comes well after the start's idle moments.
  await expect.poll(() => asked.some((url) => url.includes('app_version'))).toBe(true)
  expect(scripts()).toEqual(needed)
})

test.describe('inside DingTalk', () => {
  test.use({ userAgent: DINGTALK })
  test('the order opens, too, without a way to the main page', async ({ app, server }) => {
    await app.open(linkTo(server, 'supply'))
    await app.tap('已发记录')
    await expect(app.button('返回')).toBeVisible()
    await expect(app.button('首页')).toBeHidden()
  })
})
