import { test as base, DEMO_PEOPLE, expect, openDevTools, swipe, type App } from './fixtures.ts'
import { seedOnly, step } from './flowDriver.ts'
import { driveForms, formOf, lastSave, SAVE, saveEdit, send } from './formDriver.ts'
import { newUser } from '../service/areas/accounts/world.ts'
import { field, required } from '../service/areas/applications/forms/fields.ts'
import { newMember } from '../service/areas/companies/world.ts'
import { DEMO_CONSOLE_FIELD } from '../service/areas/files/index.ts'
import { addFile, expense, purchase } from '../service/areas/records/seed.ts'
import type { TestServer } from '../service/testServer.ts'

const test = base.extend<{ forms: ReturnType<typeof driveForms> }>({
  forms: ({ app, page }, use) => use(driveForms(app, page)),
})

const { master, foreman } = DEMO_PEOPLE

/** How a form's script writes into a field. */
const PUT = `function put(selector, value) {
  var input = document.querySelector(selector)
  input.value = value
  input.dispatchEvent(new Event('input'))
}`

/** A form with every kind of field, as it is saved. */
const SITE_LOG = {
  fqr: '周建国',
  project_sn: 'XM1102',
  bianhao: 'RZ-002',
  gongzhong: '木工',
  renshu: '12.00',
  jindu: '50',
  jiaban: true,
  didian: [
    { name: '浙江省', code: '330000' },
    { name: '杭州市', code: '330100' },
    { name: '余杭区', code: '330110' },
    'K3+100',
  ],
  bumen: '物资部',
  dianhua: '13900002001',
  chanzhi: '1200.01',
  cailiao: '螺纹钢',
}
const SITE_LOG_ROWS = {
  jixie: [{ pk_id: '', mingcheng: '汽车吊', feiyong: '800.00' }],
  lingxing: [{ pk_id: '', gongzhong: '木工', gongzi: '320.00' }],
  yinhuan: [{ buwei: '基坑北侧' }],
}

test('a form with every kind of field is refused until it is filled, and is saved as it was filled', async ({
  app,
  forms,
  page,
  server,
}) => {
  test.slow()
  // As servers write the settings that a field does not have.
  for (const held of formOf(server, '施工日志').table_field)
    Object.assign(held, { start: null, end: null, showList: null, ...held })
  await app.startAs(master)
  await app.openApplication('施工日志')
  await forms.expectRefusal('日志编号不能为空！')
  await expect(app.field('日志编号')).toBeInViewport()
  await app.field('日志编号').fill('RZ-001')
  await forms.expectRefusal('"日志编号"已存在请重新输入！')
  await app.field('日志编号').fill('RZ-002')
  await forms.expectRefusal('天气不能为空！')
  await forms.pick('天气', '雨')
  await forms.expectRefusal('防雨措施不能为空！')
  await app.field('防雨措施').fill('覆盖塑料布')

  await app.chooseRegion(forms.picker('施工地点'), '杭州市', '余杭区')
  await forms.expectRefusal('施工地点和详细地址不能为空！')
  await app.field('详细位置').fill('K3+100')
  await app.field('班组电话').fill('139')
  await forms.expectRefusal('请正确输入【班组电话】（例：135xxxxxxxx）')
  await forms.pick('班组名称', '马永福钢筋班')
  await app.field('施工记事').fill('浇筑底板')
  await forms.expectRefusal('当日产值不能为空！')
  await expect(app.field('当日产值')).toBeInViewport()
  await app.field('当日产值').fill('1200.005')

  await app.tap('打开机械台班')
  await app.tap('增加一行')
  await app.field('费用').fill('800')
  await app.goBack()
  await forms.expectRefusal('机械名称不能为空！')
  await app.tap('打开机械台班')
  await app.field('机械名称').fill('汽车吊')
  await app.goBack()

  await app.tap('新增零星用工')
  await app.expectPage('custom/listList2')
  await forms.expectRefusal('工种不能为空!')
  await forms.pick('工种', '木工')
  await app.field('工资').fill('320')
  await app.tap('保存')
  await app.expectPage('workbench/indexForm')

  for (const title of ['开工时间', '验收时间', '结算月份']) {
    await forms.picker(title).click()
    await app.tap('确定')
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  await forms.pick('到场工种', '木工', '确定')
  await forms.pick('项目名称', '望湖花园二期')
  await forms.pick('责任部门', '物资部', '确定')
  await forms.picker('选择材料').click()
  await expect(app.toast).toHaveText('请先填写采购单号')
  await forms.pick('相关采购', '地下室底板钢筋', '确定')
  await forms.pick('选择材料', '螺纹钢', '确定')
  await app.field('出勤人数').pressSequentially('-12')
  await page.getByRole('switch', { name: '夜间加班' }).click()
  await swipe(page, app.field('形象进度'), 0, -100)
  // This finger only stops the page, which scrolls until then.
  await page.evaluate(() => {
    const scroll = () => document.dispatchEvent(new Event('scroll'))
    addEventListener('pointerdown', scroll, { capture: true, once: true })
  })
  await swipe(page, app.field('形象进度'), 0)
  await expect(app.field('形象进度')).toHaveValue('0')
  await app.field('形象进度').click()
  await forms.chooseFiles('添加附件', '旁站.记录.pdf', '照片.zip')
  await expect(page.getByRole('dialog', { name: '上传附件' })).toBeHidden()
  await app.field('部位').fill('基坑北侧')
  expect(server.requests(SAVE)).toHaveLength(0)
  await send(app, '保存')

  expect(server.requests(SAVE)).toHaveLength(1)
  const { jixie, lingxing, yinhuan } = SITE_LOG_ROWS
  expect(lastSave(server)).toMatchObject({
    ...SITE_LOG,
    riqi: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
    kaigong: expect.stringMatching(/^\d\d:\d\d$/),
    yanshou: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/),
    yuefen: expect.stringMatching(/^\d{4}-\d\d$/),
    jixie: { rowData: jixie, summation: { feiyong: { text: 800 } } },
    lingxing: { rowData: lingxing },
    yinhuan: { rowData: yinhuan },
    fujian: [expect.any(String), expect.any(String)],
  })
})

test('a saved record is shown, and logs just what is changed of it', async ({ app, page, server }) => {
  seedOnly(server, {
    app_name: '施工日志',
    by: master.id,
    main: {
      ...SITE_LOG,
      tianqi: '阴',
      kaigong: '08:00',
      yanshou: '2026-05-01 17:30',
      yuefen: '2026-05',
      fujian: ['旁站.记录', '照片'].map((title) => addFile(server.world, title, 'txt', title)),
    },
    tables: structuredClone(SITE_LOG_ROWS),
  })
  await app.startAs(master)
  await app.openRecords('施工日志')
  await app.row('RZ-002').click()
  await expect(app.screen).toContainText('壹仟贰佰元零壹分')
  await expect(app.screen.getByRole('textbox')).toHaveCount(0)
  await app.tap('修改')
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')

  await app.row('RZ-002').click()
  await app.tab('修改日志').click()
  await expect(app.screen).toContainText('暂无修改日志')
  await app.tap('修改')
  await app.field('日志编号').focus()
  await page.getByRole('switch', { name: '夜间加班' }).click()
  await app.field('详细位置').fill('K3+200')
  // What is further down is drawn as it comes near.
  await step(app, '发起人').scrollIntoViewIfNeeded()
  await app.field('部位').fill('基坑南侧')
  await app.tap('删除木工')
  await app.confirm('确认要删除该数据吗')
  await app.tap('删除旁站.记录')
  await app.confirm('确认删除选中文件?')
  server.spoil(SAVE, { drop: true })
  await saveEdit(app)
  await app.confirm('网络连接失败')
  expect(server.requests('/oss/file/del')).toHaveLength(0)
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')

  await app.row('RZ-002').click()
  await app.tab('修改日志').click()
  await expect(page.getByRole('region', { name: '修改日志' }).getByRole('listitem')).toHaveText([
    '1.【夜间加班】由“是”修改为“否”',
    '2.【施工地点】由“浙江省-杭州市-余杭区-K3+100”修改为“浙江省-杭州市-余杭区-K3+200”',
    '3.【零星用工】删除1行',
    '4.【安全隐患】1第1行的【部位】由“基坑北侧”改为“基坑南侧”',
    '5.【附件】删除了 旁站.记录.txt',
  ])
  expect(server.requests('/oss/file/del')).toHaveLength(1)
})

/** On the page of rows of a purchase that is being modified. */
async function openPurchasedRows(app: App, server: TestServer, jine = '51600.00') {
  const { tables, ...rest } = purchase('管廊外墙', '防水卷材', 240, '102')
  const mingxi = tables.mingxi.map((row) => ({ ...row, jine }))
  seedOnly(server, { ...rest, tables: { mingxi }, by: foreman.id })
  await app.startAs(foreman)
  await app.openRecords('采购申请')
  await app.row('管廊外墙').click()
  await app.tap('修改')
  await app.tap('打开采购明细')
}

test('the script computes each row and the total, also when the rows are left in a hurry', async ({
  app,
  forms,
  page,
  server,
}) => {
  await app.startAs(master)
  await app.openApplication('采购申请')
  await forms.pick('项目名称', '云杉路')
  await forms.pick('材料类别', '钢材')
  await app.field('采购事由').fill('补料')
  await app.tap('打开采购明细')
  for (const [index, count] of ['1', '2'].entries()) {
    await app.tap('增加一行')
    await expect(app.button('增加一行')).toBeInViewport()
    const row = page.getByRole('region', { name: `第${index + 1}行` })
    await forms.pick('材料名称', '螺纹钢')
    await row.getByLabel('数量').fill(count)
    await row.getByLabel('单价').fill('0.1')
    await expect(row.getByLabel('金额')).toHaveValue(`0.${count}0`)
  }
  await expect(page.getByRole('group', { name: '金额合计' })).toHaveText('0.3金额')
  await app.goBack()
  await expect(app.screen).toContainText('0.30元')

  // Typed, left and saved before the first run of the rows' script is due.
  await app.tap('打开采购明细')
  await app.field('数量').fill('11')
  await app.goBack()
  await send(app)
  expect(lastSave(server)).toMatchObject({
    caigouzonge: '1.30',
    mingxi: {
      rowData: [{ shuliang: '11.00', jine: '1.10', danwei: '吨' }, { jine: '0.20' }],
      summation: { jine: { text: 1.3 } },
    },
  })
})

test('an input method is left alone while a script writes, and its words reach the script and the save', async ({
  app,
  page,
  server,
}) => {
  Object.assign(formOf(server, '采购申请'), {
    condition_field: [],
    table_field: [
      field('Textbox', 'name', '名称'),
      field('Textbox', 'ticks', '计数'),
      field('Textbox', 'label', '标签'),
    ],
    table_js: `${PUT}
      var count = 0
      setInterval(function () { put('.ticks', ++count) }, 50)
      document.querySelector('.name').addEventListener('input', function (event) {
        put('.label', event.target.value)
      })`,
  })
  // As in Safari before 16.4.
  await page.addInitScript(() =>
    Object.defineProperty(InputEvent.prototype, 'isComposing', { value: undefined }),
  )
  await app.startAs(master)
  await app.openApplication('采购申请')
  await app.field('名称').click()
  const keyboard = await openDevTools(page)
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await compose('gang')
  const before = await app.field('计数').inputValue()
  await expect(app.field('计数')).not.toHaveValue(before)
  await compose('gangjin')
  await keyboard.send('Input.insertText', { text: '钢筋' })
  await compose('笼')
  await send(app)
  expect(lastSave(server)).toMatchObject({ name: '钢筋笼', label: '钢筋笼' })
})

test('a script that runs wild does no harm, and works when the form is opened again', async ({
  app,
  forms,
  server,
}) => {
  test.slow()
  const misdeeds = {
    死循环: 'for (;;) {}',
    回溯: '/^(a+)+$/.test("a".repeat(60) + "b")',
    吃内存: 'var heap = []; for (;;) heap.push(new Array(1e6).fill(heap.length))',
    递归: '(function again() { again() })()',
    出错: 'null.value',
    联网: 'fetch("/service/api/stolen")',
    读存储: 'put(localStorage.getItem("token"))',
    越界: 'put(document.querySelector.constructor("return this")().parent.document.cookie)',
  }
  const branches = Object.entries(misdeeds).map(([name, code]) => `if (chosen === '${name}') { ${code} }`)
  Object.assign(formOf(server, '采购申请'), {
    condition_field: [],
    table_field: [
      field('Choice', 'deed', '行为', { type: 'single', option: [...Object.keys(misdeeds), '正常'] }),
      field('Textbox', 'result', '结果'),
      field('Textbox', 'note', '备注', { isRequired: 1 }),
    ],
    table_js: `var chosen = document.querySelector('.deed').value
      function put(text) {
        var result = document.querySelector('.result')
        result.value = text
        result.dispatchEvent(new Event('input'))
      }
      ${branches.join('\n')}
      if (chosen) put(chosen)`,
  })
  await app.startAs(master)
  for (const name of Object.keys(misdeeds)) {
    await app.openApplication('采购申请')
    await app.field('结果').fill('我打的')
    await forms.pick('行为', name)
    await app.tap('发起')
    await expect(app.screen.getByLabel('备注')).toBeEditable()
    await app.field('备注').click()
    await expect(app.field('结果')).toHaveValue('我打的')
    await app.goBack()
    await app.confirm('是否放弃本次操作')
  }
  await app.openApplication('采购申请')
  await forms.pick('行为', '正常')
  await expect(app.field('结果')).toHaveValue('正常')
  expect(server.requests('/stolen')).toHaveLength(0)
})

test('a form is drawn only with its script, and offers another try if that could not be fetched', async ({
  app,
  page,
  server,
}) => {
  await page.context().route('**/*.wasm', (route) => route.abort())
  seedOnly(server, { ...expense('赴上海', '差旅费', '1286.50'), by: foreman.id })
  await app.startAs(foreman)
  await app.openRecords('费用报销')
  await app.row('赴上海').click()
  await app.tap('修改')
  await expect(app.screen).toContainText('加载失败')
  await page.context().unroute('**/*.wasm')
  await app.tap('重试')
  await app.row(/^差旅费/).click()
  await app.expectPage('custom/listList2')
  await app.field('金额').fill('99')
  await app.tap('保存')
  await app.expectPage('workbench/details')
  await saveEdit(app)
  await app.expectPage('workbench/indexForm')
  expect(server.requests(SAVE)).toHaveLength(1)
  expect(lastSave(server).baoxiaojine).toBe('99.00')
})

test('a reload leaves an amount that was just typed over that of the script', async ({ app, server }) => {
  const form = formOf(server, '采购申请')
  form.table_js = form.table_js?.replace("rows.addEventListener('input'", "rows.addEventListener('change'")
  const jine = '50000.00'
  await openPurchasedRows(app, server, jine)
  await expect(app.field('金额')).toHaveValue('51600.00')
  await app.field('金额').fill(jine)
  await app.reload()
  await saveEdit(app)
  await expect.poll(() => server.requests(SAVE)).toHaveLength(1)
  expect(lastSave(server)).toMatchObject({ caigouzonge: jine, mingxi: { rowData: [{ jine }] } })
})

test('cards are added one after another, with their payee, and none twice', async ({
  app,
  forms,
  page,
  server,
}) => {
  const form = formOf(server, '费用报销')
  form.table_js = `${form.table_js ?? ''}
    var tip = document.querySelector('#childForm #formJsToastInput')
    if (tip && document.querySelector('#aggregate').value.includes('办公费')) {
      tip.value = '办公费已添加'
      tip.dispatchEvent(new Event('input'))
    }`
  await app.startAs(master)
  await app.openApplication('费用报销')
  await app.tap('新增费用明细')
  await forms.picker('收款方').click()
  await expect(app.toast).toHaveText('请先选择项目名称!')
  await app.goBack()
  await forms.pick('项目名称', '云杉路')
  await app.field('报销事由').fill('零星开支')
  await app.field('银行账号').fill('6222021234567890123')

  await app.tap('新增费用明细')
  await forms.pick('费用类型', '办公费')
  await app.field('金额').fill('0.1')
  await forms.picker('收款方').click()
  await expect(app.toast).toHaveText('请先填写付款对象!')
  await forms.pick('付款对象', '供应商')
  await forms.pick('收款方', '宏达钢材')
  await expect(forms.picker('成本科目')).toHaveText('钢材')
  await page.setViewportSize({ width: 390, height: 400 })
  await forms.pick('成本科目', '五金')
  await app.tap('保存并继续添加')
  await expect(app.toast).toHaveText('保存成功!')
  await expect(forms.picker('费用类型')).toBeInViewport()
  await expect(app.toast).toHaveText('办公费已添加')
  await expect(forms.picker('成本科目')).toBeHidden()

  await forms.pick('费用类型', '办公费')
  await app.field('金额').fill('0.2')
  await app.tap('保存')
  await app.confirm('【费用类型】不能重复添加，请重试')
  await forms.pick('费用类型', '车辆费')
  await app.tap('保存并继续添加')
  await expect(app.toast).toHaveText('保存成功!')
  await expect(app.toast).toHaveText('办公费已添加')
  await app.tap('返回')
  await app.expectPage('workbench/indexForm')
  await send(app)

  expect(server.requests('/api/relation/common')[0]?.fields).toMatchObject({
    parameters: '供应商',
    project_sn: 'XM1101',
    pay_type: 1,
  })
  expect(lastSave(server)).toMatchObject({
    baoxiaojine: '0.30',
    yinhangzhanghao: '6222021234567890123',
    feiyong: {
      rowData: [
        { leixing: '办公费', kemu: '五金' },
        { leixing: '车辆费', jine: '0.20', kemu: '' },
      ],
    },
  })
})

test('a long form leads to what is missing far below, is there again after a reload, and is saved whole', async ({
  app,
  forms,
  page,
  server,
}) => {
  const names = Array.from({ length: 300 }, (_, index) => `检查${index}`)
  const rows = names.map((xiang) => ({ pk_id: '', xiang }))
  const header = [field('Textbox', 'xiang', '项目', required)]
  const materials = [field('Textbox', 'ming', '名称'), field('Textbox', 'liang', '用量', required)]
  const materialRows = names.map((ming) => ({ pk_id: '', ming, liang: ming === '检查200' ? '' : '1' }))
  formOf(server, '施工日志').table_field = [
    ...names.map((name) => field('Textbox', name, name, name === '检查150' ? required : { value: name })),
    field('List', 'mingxi', '明细', { pattern: '2', listData: { header, rowData: rows } }),
    field('List', 'cailiao', '材料', { listData: { header: materials, rowData: materialRows } }),
  ]
  await app.startAs(master)
  await app.openApplication('施工日志')
  await app.field('检查1').fill('首')
  await forms.expectRefusal('检查150不能为空！')
  await expect(app.field('检查150')).toBeInViewport()
  await app.field('检查150').fill('中')

  // A new record has one more row, which is empty.
  await forms.expectRefusal('项目不能为空！')
  const row = page.getByRole('region', { name: '明细(301)' })
  await expect(row.getByLabel('项目')).toBeInViewport()
  await row.getByLabel('项目').fill('尾')

  // On the page of the rows, only the first one is unfolded.
  await forms.expectRefusal('用量不能为空！')
  await app.tap('打开材料')
  const lacking = page.getByRole('region', { name: '第201行' }).getByLabel('用量')
  await expect(lacking).toBeInViewport()
  await lacking.fill('1')
  await app.tap('返回')
  await app.reload()
  await expect(app.field('检查1')).toHaveValue('首')
  await step(app, '发起人').scrollIntoViewIfNeeded()
  await expect(row.getByLabel('项目')).toHaveValue('尾')

  server.spoil(SAVE, { refuse: { code: 0, msg: '明细有误' } })
  await app.tap('保存')
  await app.confirm('明细有误')
  await expect(row.getByLabel('项目')).toBeInViewport()
  await row.getByLabel('项目').fill('末')
  // It is saved though it was never drawn.
  await expect(app.field('检查250')).toHaveCount(0)
  await send(app, '保存')
  expect(lastSave(server)).toMatchObject({
    ...Object.fromEntries(names.map((name) => [name, name])),
    检查1: '首',
    检查150: '中',
    mingxi: { rowData: [...rows, { xiang: '末' }] },
  })
})

test('each picker answers once, and leaving it changes nothing', async ({ app, forms }) => {
  await app.startAs(master)
  await app.openApplication('施工日志')
  const pickers = [
    ['天气', '阴', '阴'],
    ['项目名称', '望湖花园二期', '望湖花园二期'],
    ['班组名称', '刘大成', '刘大成木工班'],
    ['相关采购', '二层梁板', '二层梁板混凝土', '确定'],
    ['责任部门', '财务部', '财务部', '确定'],
  ] as const
  for (const [title, words, value, confirm] of pickers) {
    await forms.picker(title).dblclick()
    await expect(app.screen).not.toHaveAttribute('data-page', 'pages/workbench/indexForm')
    const choice = app.screen.locator('button', { hasText: words }).first()
    if (confirm) await choice.click()
    await (confirm ? app.button(confirm) : choice).dblclick()
    await app.expectPage('workbench/indexForm')
    await expect(forms.picker(title)).toHaveText(value)

    await forms.picker(title).click()
    await expect(choice).toBeVisible()
    if (confirm)
      await app.screen
        .locator('button', { hasText: /管廊外墙|总经办/ })
        .first()
        .click()
    await app.goBack()
    await app.expectPage('workbench/indexForm')
    await expect(forms.picker(title)).toHaveText(value)
  }

  await forms.picker('项目名称').click()
  await app.row('东塘河').click()
  await app.dialog.getByRole('button', { name: '取消' }).click()
  await app.row('东塘河').click()
  await app.confirm('该项目已结算')
  await expect(forms.picker('项目名称')).toHaveText('东塘河整治工程')

  for (const title of ['项目名称', '班组名称', '相关采购', '责任部门']) {
    await forms.pick(title, '清空')
    await expect(forms.picker(title)).toHaveText('请选择...')
  }
  await expect(app.field('班组电话')).toHaveValue('')
})

test('the choice picker keeps hidden ticks, and takes a new entry', async ({ app, forms, page, server }) => {
  await app.startAs(master)
  await app.openApplication('施工日志')
  await page.evaluate(() => localStorage.setItem('h5_company_id', '"12"'))
  server.spoil('/api/dict/list', { refuse: { code: 0, msg: '字典服务繁忙' } })
  await forms.picker('到场工种').click()
  await app.confirm('字典服务繁忙')
  await app.tap('重试')
  await app.checkbox('电焊工').click()
  await app.tap('新增')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.toast).toHaveText('新增内容不可为空！')
  await page.getByRole('textbox', { name: '新增选项' }).fill('防水工')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.checkbox('防水工')).not.toBeChecked()
  await app.field('搜索关键词').fill('钢')
  await page.getByRole('checkbox').click()
  await app.screen.getByRole('banner').getByRole('button', { name: '确定' }).click()
  await expect(app.screen.getByRole('listitem').filter({ hasText: /工\s*$/ })).toHaveText([
    '钢筋工',
    '电焊工',
  ])
  expect(server.requests('/api/dict_h5/list')).toHaveLength(0)
})

test('a keyboard alone turns the switch of a form', async ({ app }) => {
  await app.startAs(master)
  await app.openApplication('采购申请')
  await app.field('加急').press('Space')
  await expect(app.field('加急')).toBeChecked()
})

test('suggestions ask again for a failed page, and a new supplier goes straight into the form', async ({
  app,
  forms,
  page,
  server,
}) => {
  await app.startAs(master)
  await app.openApplication('合同登记')
  for (let count = 1; count <= 12; count++)
    server.world.relations.push({
      id: `${count}`,
      companyId: '11',
      relation_id: 'supplier',
      values: { name: `供货商${count}号`, purchase_type: '', phone: '' },
    })
  server.spoil('/api/relation/common', {})
  server.spoil('/api/relation/common', { drop: true })
  await forms.picker('供应商').click()
  await app.row('供货商7号').evaluate((last) => last.scrollIntoView())
  await app.confirm('网络连接失败')
  await app.tap('加载失败，点击重试')
  await expect(app.row('供货商12号')).toBeVisible()
  expect(
    server.requests('/api/relation/common').map(({ fields }) => (fields as { page: number }).page),
  ).toEqual([1, 2, 2])

  await app.tap('新增')
  await forms.expectRefusal('名称不可为空')
  await page.getByRole('textbox', { name: '名称' }).fill('新安水泥厂')
  await app.tap('选择供应类别')
  await page.getByRole('radio', { name: '水泥' }).click()
  await app.expectPage('workbench/thinkList')
  await forms.expectRefusal('请正确输入【电话】（例：135xxxxxxxx）')
  await page.getByRole('textbox', { name: '电话' }).fill('139 0000-9999')
  await app.tap('保存')
  await expect(forms.picker('供应商')).toHaveText('新安水泥厂')
  await expect(app.field('联系电话')).toHaveValue('13900009999')
  expect(server.world.relations[0]?.values.purchase_type).toBe('水泥')
})

test('records are searched and linked, and their rows fill the row that asked', async ({
  app,
  forms,
  page,
  server,
}) => {
  const purchase = server.world.records.find(({ main }) => main.shiyou === '地下室底板钢筋')
  purchase?.tables.mingxi?.push({ cailiao: '盘螺', shuliang: '5.00', jine: '900.00' })
  await app.startAs(master)
  await app.openApplication('合同登记')
  await forms.picker('采购申请').click()
  await app.row('管廊外墙').click()
  await app.tap('已选择：1项')
  await app.tap('清除')
  await app.goBack()
  await expect(app.button('已选择：0项')).toBeVisible()
  await app.tap('筛选')
  await app.tap('钢材')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(app.row('管廊外墙')).toBeHidden()
  await app.tap('移除钢材')
  await expect(app.row('管廊外墙')).toBeVisible()
  await app.row('地下室').click()
  await app.screen.getByRole('contentinfo').getByRole('button', { name: '确定' }).click()

  await app.field('材料名称').fill('第一行')
  const adder = app.button('新增合同清单')
  // At the lower edge, where a thumb taps it, there is no room below for the new row.
  await adder.evaluate((button) => button.scrollIntoView({ block: 'end' }))
  await adder.click()
  await expect(app.field('金额').nth(1)).toBeInViewport()
  await expect(adder).toBeInViewport()
  await forms.picker('选择材料').last().click()
  await expect(app.heading('关联组件')).toBeVisible()
  await app.field('搜索').fill('盘')
  await app.tap('筛选')
  await expect(app.row('螺纹钢')).toBeHidden()
  await app.row('盘螺').click()
  await app.tap('确定')
  await expect(app.field('材料名称').first()).toHaveValue('第一行')
  await expect(app.field('材料名称').last()).toHaveValue('盘螺')

  await forms.pick('项目名称', '望湖花园')
  await expect(app.field('材料名称')).toHaveCount(0)
  await expect(forms.picker('采购申请')).toHaveText('请选择...')
})

test('the address book has one set of ticks through searches, levels and the review', async ({ app }) => {
  await app.startAs(master)
  await app.openApplication('采购申请')
  await app.tap('添加现场核实人员')
  await app.field('搜索关键词').fill('马永')
  await app.checkbox('马永福').click()
  await app.field('搜索关键词').fill('志')
  await app.checkbox('黄志明').click()
  await app.goBack()
  await app.checkbox('财务部').click()
  await expect(app.button('财务部的下级')).toBeDisabled()
  for (const name of ['工程部', '云杉路项目部', '土建一组']) await app.tap(`${name}的下级`)
  await expect(app.checkbox('马永福')).toBeChecked()
  await app.tap('已选择：2人、1部门')
  await app.tap('移除黄志明')
  await app.goBack()
  await expect(app.checkbox('黄志明')).not.toBeChecked()
  await app.goBack()
  await app.checkbox('吴志强').click()
  await app.tap('确定')
  await expect(step(app, '现场核实')).toContainText(/林晓雯.*吴志强.*马永福/)
})

test('a long level grows as it is scrolled, and a double tap on "下级" ticks nobody', async ({
  app,
  page,
  server,
}) => {
  for (let count = 1; count <= 100; count++) {
    const id = `9${count}`
    server.world.users.push(newUser({ id, phone: id, username: `工人${count}号`, password: '' }))
    server.world.memberships.push(newMember(id, '11', { departmentId: '1101' }))
  }
  await app.startAs(master)
  await app.openApplication('采购申请')
  await app.tap('添加现场核实人员')
  await app.button('总经办的下级').dblclick()
  await expect(async () => {
    await page.getByRole('checkbox').last().scrollIntoViewIfNeeded()
    await expect(app.checkbox('工人100号')).toBeVisible({ timeout: 200 })
  }).toPass()
  await expect(app.button('已选择：0人、0部门')).toBeVisible()
})

test('a designer’s markup, an unknown kind and a file’s address can do nothing', async ({
  app,
  page,
  server,
}) => {
  await app.useSettings({
    device: 'double',
    doubleSystem: { isWrapper: false },
    documentPreviewUrl: 'https://preview.test/show',
  })
  const files = [
    { id: '1', title: '坏文件', type: 'zip', url: 'javascript:alert(1)' },
    {
      id: server.world.files.find(({ type }) => type === 'txt')?.id ?? '',
      title: '合同',
      type: 'txt',
      url: 'a.txt',
    },
  ]
  const form = formOf(server, '采购申请')
  form.condition_field = []
  form.table_field = [
    field('Caption', 'caption', '标题', {
      styles: 'color: red; position: fixed; background: url(/service/api/stolen)',
    }),
    field('Description', 'about', '说明', {
      describe: '<img src=x onerror="throw 1"><a href="javascript:alert(1)">链接</a>',
    }),
    field('File', 'files', '文件', { status: 0, value: files }),
    Object.assign(field('Textbox', 'sign', '签名', { value: '张三' }), { element: 'Signature' }),
  ]
  await app.startAs(master)
  await app.openApplication('采购申请')
  await expect(app.heading('标题')).toHaveCSS('color', 'rgb(255, 0, 0)')
  await expect(app.screen).toContainText('签名张三')
  await page.getByText('链接').click()
  await app.tap('打开坏文件')
  await expect(app.button('查看')).toBeHidden()
  await app.tap('下载')
  await expect(app.toast).toHaveText('无法打开该地址')
  await app.tap('打开合同')
  await app.tap('查看')
  await expect
    .poll(() => app.deviceCalls('openWebPage'))
    .toEqual([[expect.stringMatching(/^https:\/\/preview\.test\/show\?url=http%3A.*\.txt$/)]])
  expect(server.requests('/stolen')).toHaveLength(0)
})

test.describe('the upload page for the PC console', () => {
  const link = (more: object) =>
    `#/pages/custom/throughPCfile?data=${encodeURIComponent(JSON.stringify({ ...DEMO_CONSOLE_FIELD, ...more }))}`

  for (const isSignedIn of [true, false]) {
    test(`takes files by link, signed ${isSignedIn ? 'in' : 'out'}`, async ({ app, forms, server }) => {
      if (isSignedIn) await app.storeSession(DEMO_PEOPLE.foreman)
      await app.open(link({ uploadType: 'doc', limit: '2' }))
      await forms.chooseFiles('添加附件上传', '图纸.pdf', '病毒.exe')
      await expect(app.toast).toHaveText('该组件只能进行文档上传')
      await expect(app.button('打开图纸.pdf')).toBeVisible()
      await expect(app.button('删除图纸.pdf')).toBeHidden()

      server.spoil('/oss/file_out/phone_save', { refuse: { code: 0, msg: '二维码已失效' } })
      await forms.chooseFiles('添加附件上传', '清单.xlsx')
      await app.confirm('二维码已失效')
      await forms.chooseFiles('添加附件上传', '清单.xlsx')
      await app.tap('打开清单.xlsx')
      await app.tap('查看')
      await app.tap('添加附件上传')
      await expect(app.toast).toHaveText('最多只能上传2个附件')
      expect(server.world.consoleFields[0]?.fileIds).toHaveLength(2)
      expect(server.requests('/oss/file_out/phone_save')[0]?.token !== '').toBe(isSignedIn)
    })
  }

  test('takes no folder from a link that names no company', async ({ app }) => {
    await app.open(link({ company_id: '../12' }))
    await expect(app.screen).toContainText('二维码无效')
  })
})
