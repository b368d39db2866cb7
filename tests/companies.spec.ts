import { apply, decideJoinRequest } from '../service/areas/companies/joinRequests.ts'
import { leaveCompany } from '../service/areas/companies/leaveCompany.ts'
import { findMembership, newMember } from '../service/areas/companies/world.ts'
import { decideAppeal } from '../service/areas/companies/registration.ts'
import { sendMessage } from '../service/post.ts'
import type { TestServer } from '../service/testServer.ts'
import { DEMO_PEOPLE, expect, test, type App } from './fixtures.ts'
import { FLOW } from './flowDriver.ts'
import { qrPicture } from './pictures.ts'

const { master, foreman, otherMaster, newcomer } = DEMO_PEOPLE
const [QINGLING, CHENGJIANG] = ['青岭建设工程有限公司', '澄江市政工程有限公司']
const SWITCH = '/api/company/switch'

/** The header and the list both name the company, so the list has to be there before the next tap. */
async function openCompanies(app: App, current: string) {
  await app.tap(current)
  await app.expectPage('home/company')
}

async function fillCompany(app: App, name: string) {
  await app.field('企业名称').fill(name)
  await app.field('法人姓名').fill('赵铁柱')
  await app.field('详细地址').fill('望山路1号')
  await app.chooseRegion('公司地址', '杭州市', '余杭区')
}

async function addPicture(app: App, field: string) {
  const section = app.screen.getByRole('region', { name: field })
  await section.getByRole('button', { name: '添加图片' }).click()
  await app.choosePicture('选择图片', qrPicture(field))
  await expect(section.getByRole('button', { name: '查看第1张' })).toBeVisible()
}

async function typeShift(app: App, name: string) {
  await app.openApplication('考勤打卡')
  await app.tab('设置').click()
  await app.row('新增班次').click()
  await app.field('班次名称').fill(name)
  for (const [point, hour] of [
    ['上班打卡', '20时'],
    ['下班打卡', '23时'],
  ] as const)
    await app.turnTo(point, hour, '00分')
}

function admitLast({ world }: TestServer) {
  const request = world.joinRequests.at(-1)
  if (request) decideJoinRequest(world, request, 2)
}

test('a switch shows the other company and nothing of the first, though its answers come late', async ({
  app,
  page,
  server,
}) => {
  await app.startAs(master)
  await page.evaluate(() => localStorage.setItem('project_sn', '{"title":"旧项目","sn":"7"}'))
  let answerOld: (value?: unknown) => void = () => undefined
  const asked = server.requests('/ms/msg/lists').length
  server.spoil('/ms/msg/lists', { delay: new Promise((resolve) => (answerOld = resolve)) })
  for (const socket of server.world.sockets) socket.cut()
  await expect(async () => {
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    expect(server.requests('/ms/msg/lists').length).toBeGreaterThan(asked)
  }).toPass()

  await openCompanies(app, QINGLING)
  await app.row(QINGLING).click()
  expect(server.requests(SWITCH)).toEqual([])
  await app.row(CHENGJIANG).dblclick()
  await expect(app.button(CHENGJIANG)).toBeVisible()
  sendMessage(server.world, master.id, 'backlog', { company_id: '11', title: '青岭的新待办' })
  await Promise.all([page.waitForResponse(/msg\/lists\?cid=11/), Promise.resolve().then(answerOld)])
  await app.row('待办事项 1').click()
  await expect(app.screen).toContainText('小区道路雨水井')
  await expect(page.locator('#app')).not.toContainText(/云杉路|青岭/)
  expect(await page.evaluate(() => localStorage.getItem('project_sn'))).toBe('{"title":"","sn":""}')

  await app.tap('返回')
  await openCompanies(app, CHENGJIANG)
  await app.row(QINGLING).click()
  await expect(app.row('待办事项 5 青岭的新待办')).toBeVisible()
  expect(server.requests(SWITCH)).toHaveLength(2)
})

test('a switch that fails half-way is run again by any tap, or finished on leaving the page', async ({
  app,
  page,
  server,
}) => {
  await app.startAs(master)
  await openCompanies(app, QINGLING)
  server.spoil(SWITCH, { refuse: { code: 0, msg: '该企业已停用' } })
  await app.row(CHENGJIANG).click()
  await app.confirm('该企业已停用')
  await expect(app.row(QINGLING).getByRole('img', { name: '当前企业' })).toBeVisible()

  server.spoil(SWITCH, { drop: true, afterEffect: true })
  await app.row(CHENGJIANG).click()
  await app.confirm('网络连接失败')
  await app.row(QINGLING).click()
  await app.expectPage('index')
  expect(server.world.users[0]?.currentCompanyId).toBe('11')

  await openCompanies(app, QINGLING)
  server.spoil('/api/user/info', { drop: true })
  await app.row(CHENGJIANG).click()
  await app.confirm('网络连接失败')
  await app.tap('返回')
  await expect(app.button(CHENGJIANG)).toBeVisible()

  let answer!: () => void
  server.spoil(SWITCH, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await openCompanies(app, CHENGJIANG)
  await app.row(QINGLING).click()
  await expect.poll(() => server.requests(SWITCH)).toHaveLength(5)
  await app.goBack()
  // The next one waits for it, and shows that.
  await openCompanies(app, CHENGJIANG)
  await app.row(QINGLING).click()
  await expect(page.getByRole('progressbar')).toBeVisible()
  await app.goBack()
  await app.row('待办事项 1').click()
  answer()
  await app.tap('返回')
  await expect(app.button(QINGLING)).toBeVisible()
})

test('whoever has switched at a PC finds the new company on coming back to the app', async ({
  app,
  page,
  server,
}) => {
  await app.startAs(master)
  await app.tab('工作台').click()
  const catalog = '/api/companyApplication/companyApp'
  await expect.poll(() => server.requests(catalog).length).toBeGreaterThan(0)

  const user = server.world.users.find(({ id }) => id === master.id)
  const [, other] = master.memberships
  if (user && other) user.currentCompanyId = other.companyId
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect
    .poll(() => server.requests(catalog).at(-1)?.fields)
    .toMatchObject({ company_id: other?.companyId })
  await expect(app.toast).toHaveText(`已切换到【${CHENGJIANG}】`)
  await app.tab('首页').click()
  await expect(app.button(CHENGJIANG)).toBeVisible()
})

test('what was typed before a switch at a PC is only saved in its own company', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  const user = server.world.users.find(({ id }) => id === master.id)
  const store = '/application/attend/store_shift'
  await app.startAs(master)
  await typeShift(app, '浇筑夜班')

  Object.assign(user ?? {}, { currentCompanyId: '12' })
  for (const fault of [{ drop: true }, { drop: true }, {}] as const) server.spoil('/api/user/info', fault)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.tap('保存')
  await app.confirm('网络连接失败')
  await app.tap('保存')
  server.spoil(SWITCH, { drop: true })
  await app.tap('继续填写')
  await app.confirm('网络连接失败')
  expect(server.requests(store)).toEqual([])
  await app.tab('首页').click()
  await openCompanies(app, CHENGJIANG)
  await app.row(QINGLING).click()
  await expect(app.field('班次名称')).toHaveValue('浇筑夜班')
  expect(user?.currentCompanyId).toBe('11')
  await app.tap('保存')
  await app.tab('设置').click()
  await expect(app.row('浇筑夜班')).toBeVisible()
})

test('what was typed for a company comes back to it when a switch arrives late', async ({ app, server }) => {
  let answer!: () => void
  server.spoil(SWITCH, { delay: new Promise<void>((resolve) => (answer = resolve)) })
  await app.startAs(master)
  await openCompanies(app, QINGLING)
  await app.row(CHENGJIANG).click()
  await expect.poll(() => server.requests(SWITCH)).toHaveLength(1)
  await app.goBack()
  await typeShift(app, '浇筑夜班')
  answer()
  await app.tap('继续填写')
  await expect(app.field('班次名称')).toHaveValue('浇筑夜班')
  expect(server.world.users.find(({ id }) => id === master.id)?.currentCompanyId).toBe('11')
})

test('whoever is taken out of a company is led to the next, or to joining one, and in once admitted', async ({
  app,
  page,
  server,
}) => {
  const { world } = server
  const leave = (companyId: string) => {
    const membership = findMembership(world, foreman.id, companyId)
    if (membership) leaveCompany(world, membership)
  }
  world.memberships.push(newMember(foreman.id, '12'))
  await app.startAs(foreman)
  await app.openApplication('采购申请')
  await app.field('采购事由').fill('地库垫层')
  // The page asks for the flow at first and after an entry. If that were still to come, it would tell of it before the tap.
  await expect.poll(() => server.requests(FLOW).length).toBeGreaterThan(1)
  leave('11')
  await app.tab('全部申请').click()
  await expect(app.dialog).toContainText(`当前企业为【${CHENGJIANG}】。您在【${QINGLING}】还有未提交的内容`)
  await app.tap('放弃')
  await app.tab('首页').click()
  await expect(app.button(CHENGJIANG)).toBeVisible()

  leave('12')
  await app.row('待办事项').click()
  await app.tap('加入企业')
  await app.field('搜索关键词').fill(QINGLING)
  await app.tap('申请')
  await app.field('姓名').fill(foreman.username)
  await app.tap('确定')
  await expect(app.screen).toContainText('正在等待该企业管理员审核')
  // Meanwhile, the browser drops the tab. After that, the main page shows before those that were open above it.
  await page.goto('about:blank')
  admitLast(server)
  await page.goBack({ waitUntil: 'networkidle' })
  await expect(app.button(QINGLING)).toBeVisible()
})

test('a newcomer is welcomed, applies, is shown around, is admitted, and leaves again', async ({
  app,
  otherApp,
  page,
  server,
}) => {
  await otherApp.startAs(otherMaster)
  await otherApp.tap('稍后去')
  await app.startAs(newcomer)
  await app.tap('加入企业')
  await page.getByRole('searchbox').fill('有限')
  await expect(app.screen).toContainText('请至少输入3个字进行检索')
  await page.getByRole('searchbox').fill('有限公司')
  await app.tap('申请')
  await app.field('姓名').fill('  ')
  await app.tap('确定')
  await app.confirm('请正确填写【姓名】')
  await app.field('姓名').fill('何 小 川')
  await app.field('申请理由').fill('测量 员')
  server.spoil('/api/company/apply', { drop: true })
  await app.tap('确定')
  await app.confirm('网络连接失败')
  await app.button('确定').dblclick()
  await expect(app.screen).toContainText('正在等待该企业管理员审核')
  expect(server.requests('/api/company/apply').map(({ fields }) => fields)).toEqual(
    Array(2).fill({ cid: '12', username: '何小川', apply_reason: '测量员' }),
  )
  await expect(otherApp.row('待办事项 1 何小川申请加入企业')).toBeVisible()
  await app.tap('返回')
  await expect(app.button('待审批')).toHaveCount(2)
  await app.tap('返回')

  for (const name of ['下一步', '下一步', '完成']) await app.tap(name)
  admitLast(server)
  await openCompanies(app, CHENGJIANG)
  await app.tap('退出企业')
  await app.tap('退出企业')
  await expect(app.toast).toHaveText('请选择要退出的企业')
  await app.row(CHENGJIANG).click()
  await app.tap('退出企业')
  await app.confirm(`确认要退出【${CHENGJIANG}】吗？`)
  await expect(app.screen).toContainText('当前没有加入任何企业')
  await app.tap('返回')
  await expect(app.button('请加入(创建)企业')).toBeVisible()
  await app.tab('我的').click()
  await expect(page.getByRole('dialog', { name: '使用引导' })).toContainText('在这里邀请公司员工加入')
})

test('the welcome ends as soon as a company has admitted the newcomer', async ({ app, page, server }) => {
  const { id: userId, username } = newcomer
  server.world.joinRequests = []
  apply(server.world, { userId, companyId: '11', username, reason: '', inviter: master.username })
  await app.startAs(newcomer)
  await expect(page.getByRole('dialog', { name: '欢迎使用Quenvoro' })).toBeVisible()
  admitLast(server)
  await expect(app.button(QINGLING)).toBeVisible()
  await expect(page.getByRole('dialog', { name: '欢迎使用Quenvoro' })).toBeHidden()
})

test('leaving the current company moves to the first that remains, though the answer is lost', async ({
  app,
  server,
}) => {
  server.world.picksNextCompany = false
  Object.assign(server.world.users[0] ?? {}, { currentCompanyId: '12' })
  await app.startAs(master)
  await openCompanies(app, CHENGJIANG)
  await app.tap('退出企业')
  await app.row(CHENGJIANG).click()
  server.spoil('/api/company/quit', { drop: true, afterEffect: true })
  await app.tap('退出企业')
  await app.tap('确认')
  await app.confirm('可能已提交成功')
  await expect(app.row(CHENGJIANG)).toBeHidden()
  await app.tap('取消')
  await expect(app.row(QINGLING).getByRole('img', { name: '当前企业' })).toBeVisible()
  await app.tap('返回')
  await expect(app.row('待办事项 4')).toBeVisible()
})

test('a company is created, asks for the rest of its data, and is edited', async ({ app, server }) => {
  await app.startAs(foreman)
  await openCompanies(app, QINGLING)
  await app.tap('创建')
  await app.tap('完成')
  await app.confirm('请填写企业名称')
  await fillCompany(app, '铁柱劳务')
  await addPicture(app, 'logo图片')
  server.spoil('/api/company/add', { refuse: { code: 0, msg: '名称含有敏感词' } })
  await app.tap('完成')
  await expect(app.dialog).toHaveCount(1)
  await expect(app.toast).toBeEmpty()
  await app.confirm('名称含有敏感词')
  server.spoil('/api/company/add', { drop: true, afterEffect: true })
  await app.button('完成').dblclick()

  await app.tap('现在去')
  await expect(app.row('公司地址：浙江省-杭州市-余杭区')).toBeVisible()
  await app.field('法人身份证号').fill('33011020000229001x')
  await app.field('营业执照信用码').fill('91330110MA00000011')
  await app.tap('完成')
  await app.tap('我知道了')
  await app.field('营业执照信用码').fill('91330110MA00000099')
  await app.field('企业名称').fill('铁柱劳务公司')
  await app.tap('完成')
  await expect(app.button('铁柱劳务公司')).toBeVisible()
  await expect(app.button('组织架构')).toBeVisible()
  await app.tab('首页').click()
  await expect(app.button('待办事项')).toBeVisible()
  await app.openApplication('付款申请')
  // The founder sends, and has to approve.
  await expect(app.screen.getByText('赵铁柱')).toHaveCount(2)
  await app.row('项目名称').click()
  await expect(app.row('示例项目')).toBeVisible()
  expect(server.world.companies.slice(2)).toMatchObject([
    { logo: expect.stringContaining('opinion'), isIncomplete: false },
  ])
})

test('an appeal survives a reload, is refused, made again and accepted, and the other company stays untouched', async ({
  app,
  page,
  server,
}) => {
  test.slow()
  async function sendAppeal() {
    await app.tap('提交申诉')
    await app.confirm('确认提交申诉资料吗？')
    await expect(app.row('当前进度： 待处理')).toBeVisible()
  }
  const [disputed, other] = structuredClone(server.world.companies)
  await app.startAs(foreman)
  await openCompanies(app, QINGLING)
  await app.tap('创建')
  await fillCompany(app, QINGLING)
  await app.reload()
  await app.tap('完成')
  await expect(app.dialog).toContainText('主管理员：周建国（13800000001）')
  await app.tap('加入该企业')
  await app.field('姓名').fill('赵铁柱')
  await app.tap('确定')
  await app.confirm('您已是该企业的成员')
  await app.tap('关闭')
  await app.tap('立即申诉')
  await app.tap('提交申诉')
  await app.confirm('未上传营业执照图片')
  await addPicture(app, '营业执照上传')
  await app.reload()
  await sendAppeal()
  await app.goBack()
  await app.expectPage('index')

  decideAppeal(server.world, '11', false, '<b>公章不清晰</b>')
  await app.tap('系统消息')
  await app.tap('查看申诉')
  await expect(app.row('回复内容： <b>公章不清晰</b>')).toBeVisible()
  await expect(app.button('提交申诉')).toBeHidden()
  await app.tap('返回')
  await app.tap('再次申诉')
  await sendAppeal()
  await page.getByText('返回首页').click()

  decideAppeal(server.world, '12', true, '')
  await app.tap('系统消息')
  await app.tap('完成注册')
  await app.field('法人身份证号').fill('330110197003150010')
  await app.field('营业执照信用码').fill('91330110MA00000011')
  await app.tap('完成')
  await app.expectPage('index')
  expect(server.world.companies).toMatchObject([disputed, other, { name: QINGLING }])
  expect(server.requests('/api/company/update')).toEqual([])
})
