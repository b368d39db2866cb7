import type { Page } from '@playwright/test'
import { groupDigits } from '../src/lib/numbers.ts'
import { incomeValues } from '../service/areas/invoices/incomes.ts'
import { invoicesOf } from '../service/areas/invoices/invoices.ts'
import { addRecord } from '../service/areas/records/seed.ts'
import type { SavedRecord } from '../service/areas/records/world.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { decide, FLOW, openTodo, openTodos, step } from './flowDriver.ts'
import { driveForms } from './formDriver.ts'
import { drawPicture } from './pictures.ts'

const { manager, foreman } = DEMO_PEOPLE
const SAVE = '/application/ticket/store'
const LOST = '网络连接失败'
const BUSY = { refuse: { code: 0, msg: '系统繁忙' } }

type Pictures = Awaited<ReturnType<typeof drawPicture>>[]

async function chooseFromAlbum(app: App, page: Page, pictures: Pictures) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), app.tap('从相册中选')])
  await chooser.setFiles(pictures)
}

/** Takes the picture as it stands, and waits until the next one is there, or the page below. */
async function crop(app: App) {
  const address = await app.screen.getByRole('img', { name: '待裁剪的图片' }).first().getAttribute('src')
  await app.tap('确定')
  await expect(app.screen.locator(`[src="${address ?? ''}"]`)).toHaveCount(0)
}

async function photograph(app: App, page: Page, pictures: Pictures) {
  await chooseFromAlbum(app, page, pictures)
  for (let count = 0; count < pictures.length; count++) await crop(app)
}

const materialInvoices = ({ world }: TestServer) =>
  invoicesOf(world, '11').flatMap(({ kind, record }) => (kind === 'cl' ? [record] : []))

/** Leaves no invoices, so that the totals are those of the test. */
function removeInvoices(server: TestServer) {
  const removed = new Set(invoicesOf(server.world).map(({ record }) => record.id))
  server.world.records = server.world.records.filter(({ id }) => !removed.has(id))
}

test('an invoice is read from a photo, corrected and saved; the same photo again is refused, and nothing typed is lost', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  const photo = await drawPicture(page, 'invoice.jpg', { width: 600, height: 400 })
  async function readPhoto() {
    await app.tap('拍照识别')
    await photograph(app, page, [photo])
    await app.expectPage('custom/materialinvoiceFill')
    await forms.pick('项目名称', '云杉路综合管廊')
    await forms.pick('材料合同', '浙江远达钢铁有限公司')
    await app.field('销售方名称').fill('远达钢铁')
  }
  removeInvoices(server)
  await app.startAs(manager)
  await app.openApplication('材料发票')
  await expect(app.heading('材料发票')).toBeVisible()
  await expect(app.screen).toContainText('合计：0张￥0.00')

  await readPhoto()
  await app.reload()
  await expect(app.field('销售方名称')).toHaveValue('远达钢铁')
  await app.tap('查看发票号码的图片')
  await expect(page.getByRole('dialog', { name: '图片预览' }).getByRole('img')).toBeVisible()
  await app.goBack()
  server.spoil(SAVE, BUSY)
  await app.tap('保存')
  await app.confirm('系统繁忙')
  await expect(app.field('销售方名称')).toHaveValue('远达钢铁')
  await app.button('保存').dblclick()
  await app.expectPage('custom/materialinvoice')
  expect(server.requests(SAVE).at(-1)?.fields).toHaveProperty('sha1')
  const [invoice, ...others] = materialInvoices(server)
  expect(others).toEqual([])
  expect(invoice?.main).toMatchObject({ xiaoshoufangmc: '远达钢铁', caigouhetongid: 'CG-01' })
  await expect(app.screen).toContainText('合计：1张')
  await app.tab('按销售方分组').click()
  await expect(app.row('远达钢铁')).toContainText('1张发票')

  await readPhoto()
  await app.tap('保存')
  await app.confirm(`发票号码${String(invoice?.main.fapaiohaoma)}已存在`)
  await expect(app.field('销售方名称')).toHaveValue('远达钢铁')
  await app.goBack()
  await app.confirm('是否放弃本次操作')
  expect(materialInvoices(server)).toHaveLength(1)
})

test('an invoice is typed in: without tax, or with a tax that was corrected by a cent, and never twice', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  removeInvoices(server)
  await app.startAs(manager)
  await app.tab('工作台').click()
  await app.tap('请选择项目')
  await app.row('望湖花园二期').click()
  await app.openApplication('其他发票')
  await expect(app.heading('其他发票')).toBeVisible()

  async function typeInvoice(number: string, own: Record<string, string> = {}) {
    await app.tap('手工登记')
    await app.expectPage('custom/otherinvoiceFill')
    await forms.pick('项目名称', '云杉路综合管廊')
    await forms.picker('开票日期').click()
    await app.tap('确定')
    const values = { 发票号码: number, 发票金额: '100', 发票代码: '033', ...own }
    const names = { 购买方名称: '甲', 购买方纳税人识别码: '1', 销售方名称: '乙', 销售纳税人识别码: '2' }
    for (const [title, text] of Object.entries({ ...values, ...names })) await app.field(title).fill(text)
  }
  const saved = () => invoicesOf(server.world, '11').map(({ record }) => record.main)

  await typeInvoice('00012345678901234567')
  await forms.picker('负责人').click()
  await app.button('工程部').dblclick()
  await page.getByRole('radio', { name: '赵铁柱' }).click()
  await app.tap('确定')
  await expect(app.field('税额')).toHaveValue('0.00')
  await app.button('保存').dblclick()
  await app.expectPage('custom/otherinvoice')
  // In a search for the current project, it would seem lost.
  await expect(app.button('移除云杉路综合管廊')).toBeVisible()
  expect(saved()).toMatchObject([
    { fapaiohaoma: '00012345678901234567', shuilv: '0', shuiqianjine: '100.00', fzr: '赵铁柱', fzrid: '103' },
  ])

  // Pasted with blanks, the same number would be booked twice.
  await typeInvoice('0001 2345678901234567 ', { 税率: '13' })
  await app.tap('保存')
  await app.confirm('发票号码00012345678901234567已存在')
  await app.field('发票号码').fill('0002')
  await app.field('税额').fill('11.51')
  await app.tap('保存')
  await expect(app.toast).toHaveText('发票金额应等于不含税金额加税额之和')
  // At the end of an input, the first tap brings the clear mark under the finger.
  const { width = 0 } = (await app.field('不含税金额').boundingBox()) ?? {}
  await app.field('不含税金额').dblclick({ position: { x: width - 10, y: 20 } })
  await page.keyboard.press('Backspace')
  await expect(app.field('不含税金额')).toHaveValue('88.')
  await app.field('不含税金额').fill('88.49')
  await app.field('税率').focus()
  await app.tap('保存')
  await app.expectPage('custom/otherinvoice')
  expect(saved()[0]).toMatchObject({ shuie: '11.51', shuiqianjine: '88.49', shuilv: '13.00' })
})

test('of a receipt that tells only its total the parts are made, and an invoice without tax is taken', async ({
  app,
  page,
  server,
}) => {
  const forms = driveForms(app, page)
  const photo = await drawPicture(page, 'receipt.jpg', { width: 300, height: 200 })
  const names = { goumaifangmc: '甲', goumaifangshuihao: '1', xiaoshoufangmc: '乙', xiaoshoufangshuihao: '2' }
  async function read(button: string, found: Record<string, unknown>, delay?: Promise<unknown>) {
    const data = { ...names, fapiaodaima: '033', kaipiaoriqi: '2026-05-01', ...found }
    server.spoil('/application/ticket/ocr', { delay, refuse: { code: 1, msg: '', data } })
    await app.tap(button)
    await photograph(app, page, [photo])
  }
  async function expectParts(net: string, tax: string) {
    await expect(app.field('不含税金额')).toHaveValue(net)
    await expect(app.field('税额')).toHaveValue(tax)
  }
  removeInvoices(server)
  await app.startAs(manager)
  await app.openApplication('其他发票')

  let answer = () => {}
  const reading = new Promise<void>((resolve) => (answer = resolve))
  await read(
    '拍照识别',
    { fapaiohaoma: '1', jine: '113.00', shuilv: 0, shuiqianjine: '113.00', shuie: 0 },
    reading,
  )
  await expect.poll(() => server.requests('/application/ticket/ocr')).toHaveLength(1)
  await app.goBack()
  await expect(app.dialog).toContainText('是否放弃本次操作')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  answer()
  await app.expectPage('custom/otherinvoiceFill')
  await expectParts('113.00', '0')
  await read('拍照识别发票号码', { fapaiohaoma: '2', jine: '35.00', fapiaodaima: '' })
  await expectParts('35.00', '0.00')
  // Nothing of the last invoice is booked with this one.
  await expect(app.field('发票代码')).toHaveValue('')
  await read('拍照识别发票号码', {
    fapaiohaoma: '3',
    jine: '50.00',
    shuilv: 0,
    shuiqianjine: '50.00',
    shuie: 0,
  })
  await expectParts('50.00', '0')
  await forms.pick('项目名称', '云杉路综合管廊')
  await app.field('税额').focus()
  await app.tap('保存')
  await app.expectPage('custom/otherinvoice')
  expect(invoicesOf(server.world, '11')).toMatchObject([{ record: { main: { jine: '50.00', shuie: '0' } } }])
})

test('a saved invoice is found by its group, changed with an edit log, and deleted', async ({
  app,
  page,
  server,
}) => {
  await app.startAs(manager)
  await app.openApplication('材料发票')
  await app.tap('搜索')
  await page.getByRole('dialog').getByRole('textbox', { name: '项目名称' }).fill('青岭中学')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await app.tab('按销售方分组').click()
  await app.row('浙江远达钢铁有限公司').click()
  await app.expectPage('custom/materialinvoiceList')
  await expect(app.button('移除青岭中学')).toBeVisible()
  const rows = app.row('浙江远达钢铁有限公司')
  await expect(rows.first()).toBeVisible()
  const count = await rows.count()

  await rows.first().click()
  await app.tap('修改')
  await app.field('备注').fill('补录')
  server.spoil('/api/form_record/set_record', BUSY)
  await app.tap('保存修改')
  await app.confirm('系统繁忙')
  await expect(app.button('修改')).toBeVisible()
  await expect(app.screen).toContainText('补录')
  await app.tap('修改')
  await app.field('备注').fill('已补录')
  // Before the save, the invoice is read once. The old values must not pass for the new ones meanwhile.
  for (const fault of [{}, { delay: 1000 }, { delay: 1000 }])
    server.spoil('/application/ticket/detail', fault)
  await app.tap('保存修改')
  await expect(app.button('修改')).toBeVisible()
  // The fields further down are drawn a moment later.
  await expect(app.screen).toContainText('补录')
  expect(await app.screen.innerText()).toContain('已补录')
  await expect(app.screen.getByRole('region', { name: '修改日志' })).toContainText('已补录')
  await app.goBack()

  await app.tap('操作')
  await app.tap('删除')
  await expect(app.toast).toHaveText('请选择需要删除的数据')
  await app.screen.getByRole('checkbox').first().click()
  await app.tap('删除')
  await app.button('确认').dblclick()
  await expect(app.screen.getByRole('checkbox')).toHaveCount(count - 1)
})

test('without a connection each list says so once, can be left, and goes on from the page that failed', async ({
  app,
  server,
}) => {
  await app.startAs(manager)
  await app.openApplication('材料发票')
  server.spoil('/application/ticket/group_list', { drop: true })
  await app
    .row(/发票￥|张发票/)
    .last()
    .scrollIntoViewIfNeeded()
  await app.confirm(LOST)
  await expect(app.dialog).toBeHidden()
  await app.tap('加载失败，点击重试')
  await expect(app.screen).toContainText('- 加载完毕 -')

  server.spoil('/application/ticket/ticket_list', { drop: true })
  await app
    .row(/张发票/)
    .first()
    .click()
  await app.confirm(LOST)
  await app.goBack()
  await app.expectPage('custom/materialinvoice')
  await expect(app.screen).toContainText('- 加载完毕 -')
})

test('of five photos the storage refuses one, then the connection breaks; each is sent again, and all get into the pool', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const SEND = '/application/ticket/pool'
  const photos = await Promise.all(
    [1, 2, 3, 4, 5].map((number) => drawPicture(page, `${number}.jpg`, { width: 300, height: 200 })),
  )
  await app.startAs(foreman)
  await app.openApplication('项目发票池')
  await expect(app.heading('项目发票池')).toBeVisible()
  await expect(app.screen).toContainText('合计：18张')

  await app.tap('图片识别')
  await chooseFromAlbum(app, page, photos.slice(0, 2))
  await crop(app)
  await app.goBack()
  await app.confirm('是否放弃本次操作')
  await app.expectPage('custom/invoicePool/project')

  for (let time = 0; time < 2; time++) server.spoil('bucket POST', { drop: true })
  await app.tap('图片识别')
  await photograph(app, page, photos.slice(0, 2))
  await expect(app.dialog).toContainText('2张图片上传失败')
  await app.tap('放弃')
  expect(server.requests(SEND)).toEqual([])

  server.spoil('bucket POST', { refuse: { code: 0, msg: 'AccessDenied' } })
  await app.tap('图片识别')
  await photograph(app, page, photos)
  await expect(app.dialog).toContainText('上传失败')
  server.spoil(SEND, { drop: true })
  await app.tap('重试')
  await expect(app.dialog).toContainText('可能已提交成功')
  await app.tap('重试')
  await expect(app.toast).toContainText('识别成功5张')
  await expect(app.screen).toContainText('合计：23张')
  expect(server.requests(SEND)).toHaveLength(2)

  await app.tap('图片识别')
  await photograph(app, page, photos)
  await expect(app.toast).toContainText('重复5张')
  await expect(app.screen).toContainText('合计：23张')
})

test('invoices of a pool are booked on a project, a kind and a contract, and open as invoices of that kind', async ({
  app,
  page,
  server,
}) => {
  const CLASSIFY = '/application/ticket/pool_classify'
  const pop = page.getByRole('dialog', { name: '发票归集' })
  // What a double tap brings under the finger is not chosen.
  const choose = (name: string) => pop.getByRole('button', { name }).first().dblclick()
  const rows = app.row('发票代码')
  await app.startAs(manager)
  await app.openApplication('项目发票池')
  await app.tap('归集')
  await app.tap('归集到...')
  await expect(app.toast).toHaveText('请勾选要归集的发票')
  const boxes = app.screen.getByRole('checkbox')
  await boxes.last().scrollIntoViewIfNeeded()
  await expect(boxes).toHaveCount(18)
  for (const index of [0, 1]) await boxes.nth(index).click()
  const [code = ''] = /0330\d+/.exec(await boxes.first().innerText()) ?? []
  await app.tap('归集到...')
  await choose('望湖花园二期')
  await choose('材料发票')
  await expect(pop).toContainText('发票归集到合同')
  for (const step of ['发票分类', '发票归集到项目']) {
    await pop.getByRole('button', { name: '返回上一步' }).click()
    await expect(pop).toContainText(step)
  }
  await pop.getByRole('searchbox').fill('云杉')
  await choose('云杉路综合管廊')
  await choose('劳务发票')
  server.spoil(CLASSIFY, BUSY)
  await choose('马永福钢筋班')
  await app.confirm('系统繁忙')
  let answer = () => {}
  server.spoil(CLASSIFY, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await choose('LW-02')
  await app.goBack()
  await expect(app.toast).toContainText('再次返回将离开本页')
  await app.goBack()
  // The booking goes on without the pop-up.
  await expect(page.getByText('返回上一步')).toHaveCount(0)
  answer()
  await expect(app.toast).toHaveText('归集成功')
  await expect(app.screen).toContainText('合计：16张')
  await expect(boxes).toHaveCount(16)
  await expect(app.screen.getByRole('checkbox', { checked: true })).toHaveCount(0)
  await expect(app.screen).not.toContainText('已勾选')

  await app.tab('已归集').click()
  await app.tap('按类型显示')
  await app.row('劳务发票').click()
  await expect(rows).toHaveCount(2)
  await rows.filter({ hasText: code }).click()
  await app.expectPage('custom/laborinvoiceFill')
  for (const text of ['云杉路综合管廊', '马永福钢筋班劳务合同', code])
    await expect(app.screen).toContainText(text)
  expect(server.requests(CLASSIFY).at(-1)?.fields).toMatchObject({ classify_type: 'lw', ht_sn: 'LW-02' })
})

test('invoices that were ticked under several keywords are booked together, and none is left out unseen', async ({
  app,
  page,
  server,
}) => {
  const pop = page.getByRole('dialog', { name: '发票归集' })
  const isOpen = ({ main }: SavedRecord) => main.classify_type === '' && main.group === '未分组'
  const invoices = server.world.records.filter(isOpen).slice(0, 3)

  async function tick(wanted: SavedRecord[]) {
    for (const { main } of wanted) {
      // As messages often have it.
      await app.screen.getByRole('searchbox').fill(String(main.number).replace(/\d{4}/g, '$& '))
      await expect(app.screen).toContainText('合计：1张')
      await app.screen.getByRole('checkbox', { name: String(main.code) }).click()
    }
    await expect(app.screen).toContainText(`已勾选${wanted.length}张`)
  }
  async function book() {
    await app.tap('归集到...')
    for (const name of ['望湖花园二期', '其他发票']) await pop.getByRole('button', { name }).first().click()
  }

  await app.startAs(manager)
  await app.openApplication('项目发票池')
  await app.tap('归集')
  // As its row shows the amount.
  await app.screen.getByRole('searchbox').fill(`￥${groupDigits(String(invoices[2]?.main.total))}`)
  await expect(app.screen).toContainText('合计：1张')
  await tick(invoices)
  // A colleague is faster.
  const taken = invoices.shift()
  if (taken) taken.main.classify_type = 'cl'
  await book()
  await app.confirm('已归集')
  await app.goBack()
  await expect(pop).toBeHidden()
  await app.tap('取消')
  await app.tap('归集')
  await expect(app.screen).not.toContainText('已勾选')

  await tick(invoices)
  await book()
  await expect(app.toast).toHaveText('归集成功')
  await expect(pop).toBeHidden()
  expect(invoices.map(({ main }) => main.classify_type)).toEqual(['qt', 'qt'])
})

test('an invoice of a pool is changed with an edit log, deleted, and restored from the recycle bin', async ({
  app,
}) => {
  await app.startAs(foreman)
  await app.openApplication('个人发票池')
  await expect(app.heading('个人发票池')).toBeVisible()
  await app.tap('按分组显示')
  await app.row('招待费').click()
  await app.tap('操作')
  await app.screen.getByRole('checkbox').click()
  await app.goBack()
  await app.tap('操作')
  // A tap on "删除" deletes without a question, but never what was ticked before.
  await expect(app.screen.getByRole('checkbox')).not.toBeChecked()
  await app.goBack()
  await app.row('发票代码').click()
  await app.tap('修改')
  await app.field('发票金额').fill('113')
  await app.field('税率').fill('13')
  await app.field('销售方名称').fill('')
  await app.tap('保存修改')
  await expect(app.toast).toHaveText('请填写销售方名称!')
  await app.field('销售方名称').fill('西湖饭店')
  await app.tap('保存修改')
  await expect(app.button('修改')).toBeVisible()
  for (const text of ['￥100.00', '￥13.00']) await expect(app.screen).toContainText(text)
  await expect(app.screen.getByRole('region', { name: '修改日志' })).toContainText('西湖饭店')

  await app.tap('删除')
  await app.confirm('确定要删除该发票吗？')
  await expect(app.screen).toContainText('哎呀,是空的~')
  await app.goBack()
  await app.goBack()
  await app.openFromMe('回收站')
  await app.row('西湖饭店').click()
  await app.tap('恢复')
  await app.confirm('确定要恢复该流程吗？')
  await app.expectPage('mine/process')
  await app.goBack()
  await app.openApplication('个人发票池')
  await app.tap('按分组显示')
  await expect(app.row('招待费')).toContainText('113.00')
})

test('a receipt becomes an income, which its approver passes, and which counts in the register of its project', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  test.slow()
  const forms = driveForms(app, page)
  const receipt = await drawPicture(page, 'receipt.jpg', { width: 600, height: 400 })
  server.world.messages = []
  await openTodos(otherApp, manager)
  await app.startAs(foreman)
  await app.openApplication('项目收入')
  await expect(app.heading('来款登记分组列表')).toBeVisible()
  await app.tap('拍照识别')
  await photograph(app, page, [receipt])
  await app.tap('我知道了')
  await app.tap('登记')
  await expect(app.toast).toHaveText('请填写项目名称!')
  await forms.pick('项目名称', '青岭中学体育馆')
  await forms.pick('工程款类型', '质保金')
  await app.field('付款方').fill('体育馆筹建办')
  await app.field('来款金额').fill('1234.5')
  server.spoil('/application/lk/store', { drop: true })
  await app.tap('登记')
  await app.confirm(LOST)
  // Who is asked depends on the picked project.
  expect(server.requests(FLOW).at(-1)?.fields).toMatchObject({ project_sn: 'XM1103' })
  await app.button('登记').dblclick()
  await app.expectPage('custom/projectincome')
  await app.tab('按工程款类型分组').click()
  await expect(app.row('质保金')).toContainText('1 张')

  await openTodo(otherApp, '体育馆筹建办')
  await expect(otherApp.screen).toContainText('￥1,234.50')
  await expect(otherApp.button('查看收款方的图片')).toBeVisible()
  await decide(otherApp, '通过')
  await otherApp.expectPage('home/listDetail')

  await app.tap('搜索')
  await page.getByRole('dialog').getByRole('textbox', { name: '项目名称' }).fill('青岭中学')
  await page.getByRole('dialog').getByRole('button', { name: '质保金' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await app.row(/质保金.*张/).click()
  await expect(app.button('移除青岭中学')).toBeVisible()
  await expect(app.button('移除质保金')).toBeVisible()
  await app.row('体育馆筹建办').click()
  await expect(step(app, '财务确认')).toContainText('已审批')
  expect(server.requests('/application/lk/store')).toHaveLength(2)
})

test('an income that a colleague books meanwhile shows none of the others twice', async ({ app, server }) => {
  const pay = (amount: number) =>
    addRecord(server.world, {
      app_name: '项目收入',
      by: manager.id,
      main: incomeValues({ payer: '筹建办', amount: `${amount}.00`, day: '2026-05-01', by: manager }),
    })
  for (let amount = 100; amount < 140; amount++) pay(amount)
  await app.startAs(manager)
  await app.openApplication('项目收入')
  await app.tab('按付款方分组').click()
  await app.row('筹建办').click()
  await app.expectPage('custom/projectincomeList')
  const incomes = app.screen.getByRole('button', { name: '筹建办' })
  await expect(incomes).toHaveCount(15)

  const before = server.world.records.filter(({ main }) => main.fukuangfang === '筹建办')
  pay(140)
  await expect(async () => {
    await incomes.last().scrollIntoViewIfNeeded()
    await expect(app.screen).toContainText('- 加载完毕 -', { timeout: 500 })
  }).toPass()
  await expect(incomes).toHaveText(before.map(({ main }) => new RegExp(String(main.laikuanjine))))
})

test('an income is changed without a new flow, and groups are not deleted', async ({ app, server }) => {
  await app.startAs(manager)
  const story = { app_name: '项目收入', by: manager.id }
  addRecord(server.world, {
    ...story,
    main: {
      ...incomeValues({ payer: '筹建办', amount: '10.00', day: '2026-05-01', by: manager }),
      project_name: '甲',
    },
  })
  await app.openApplication('项目收入')
  await app.tab('按付款方分组').click()
  await app.screen.getByRole('banner').click({ position: { x: 375, y: 20 } })
  await app.screen.getByRole('checkbox', { name: '筹建办' }).click()
  await app.tap('删除')
  await expect(app.toast).toHaveText('请进入分组后删除')
  await app.goBack()

  await app.row('筹建办').click()
  await app.expectPage('custom/projectincomeList')
  await app.row('筹建办').click()
  await app.tap('修改')
  await app.field('摘要').fill('首期款')
  await app.tap('保存修改')
  await expect(app.button('修改')).toBeVisible()
  await app.tab('修改日志').click()
  await expect(app.screen).toContainText('首期款')
  expect(server.requests('/application/lk/store').at(-1)?.fields).not.toHaveProperty('flow')
})
