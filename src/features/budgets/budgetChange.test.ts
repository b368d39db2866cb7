import { expect, test } from 'vitest'
import { cellBySign, touch, useForm, type Form } from '@/engines/forms'
import type { RecordRules } from '@/engines/records'
import { sumOfAmounts, uuid } from '@/lib'
import type { UserInfoAnswer } from '@/server'
import { useMineStore } from '@/store'
import { settle, startApp } from '@/testing'
import { budgetChange, sumBudgetAmount } from './budgetChange'
import { budgetChangeFields } from './budgetChangeFields'

const SOURCE = '/api/systemSource/source'
const SELECT = '/application/budget_change/select'

/** The server adds keys of its own to a row, which may change from answer to answer. */
const budget = (beizhu: string, xiaoji: string) => ({
  code: 1,
  data: {
    main: { beizhu, shuilv: '9', chengbenkongzhihongxian: 0 },
    labor: [{ kemu: '钢筋', xiaoji, pk_id: uuid() }],
  },
})

/** A row that the user enters. */
function addCost(form: Form, xiaoji: string) {
  const labour = cellBySign(form, 'child_ysbg_laowu')?.field
  if (labour?.element !== 'List') throw new Error('There is no table')
  touch(labour)
  labour.listData.rowData.push({ xiaoji })
}

/** A new budget change, whose project the server has just named. */
async function startChange() {
  let form!: Form
  const app = await startApp(() => {
    useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
    form = useForm(budgetChange.useRules?.(() => form))
  })
  form.start({ table_field: [...budgetChangeFields] })
  const requests = (path: string) => app.sent.filter(({ url }) => url.includes(path))
  for (const request of requests(SOURCE)) {
    const { formId } = request.body as { formId: string }
    await request.answer({ code: 1, data: formId === 'source_prj_code' ? { source: 'XM1' } : null })
  }

  const cell = (sign: string) => {
    const found = cellBySign(form, sign)
    if (!found) throw new Error(`No field is called ${sign}`)
    return found
  }
  const held = () => ({
    beizhu: cell('beizhu').text,
    shuilv: cell('shuilv').text,
    chengbenkongzhihongxian: cell('chengbenkongzhihongxian').text,
    sum: sumBudgetAmount(form.fields.value),
  })
  function pick(project_sn: string) {
    cell('project_sn').enter(project_sn)
    void form.inside.options.bringbackChange?.({
      id: cell('xiangmumingcheng').field.id,
      back: { project_sn },
    })
  }
  return { app, cell, form, held, pick, selects: () => requests(SELECT) }
}

test("the current project's budget leaves what has been typed; that of a picked one replaces it", async () => {
  const { cell, held, pick, selects } = await startChange()
  cell('beizhu').enter('我写的')
  await selects()[0]?.answer(budget('旧预算', '0.10'))
  expect(held()).toEqual({ beizhu: '我写的', shuilv: '9', chengbenkongzhihongxian: '', sum: 0.1 })

  pick('XM2')
  await selects()[1]?.answer(budget('', '0.20'))
  expect(held()).toMatchObject({ beizhu: '', sum: 0.2 })
})

test('of several picks the newest answer counts', async () => {
  const { held, pick, selects } = await startChange()
  pick('XM2')
  pick('XM3')
  expect(selects().map(({ url }) => new URL(url).searchParams.get('project_sn'))).toEqual([
    'XM1',
    'XM2',
    'XM3',
  ])
  await selects()[2]?.answer(budget('三号', '3'))
  await selects()[1]?.answer(budget('二号', '2'))
  await selects()[0]?.answer(budget('一号', '1'))
  expect(held()).toMatchObject({ beizhu: '三号', sum: 3 })
})

test('a budget that a lost connection has kept back comes with the next save, before anything is said to be missing', async () => {
  const { app, cell, form, held, selects } = await startChange()
  await selects()[0]?.fail()
  addCost(form, '1000')
  await settle()
  expect(cell('yusuanjine').text).toBe('1000')

  for (const [index, fate] of [undefined, budget('', '102500000')].entries()) {
    expect(form.showOwnFault()).toBe(true)
    await settle()
    expect(app.toast()).toContain('正在载入项目预算')
    const request = selects()[index + 1]
    await (fate ? request?.answer(fate) : request?.fail())
  }
  expect(app.toast()).toContain('项目预算已载入')
  expect([form.showOwnFault(), held().sum, cell('yusuanjine').text]).toEqual([false, 102501000, '102501000'])
})

test.each([
  { code: 0, msg: '该项目暂无预算' },
  { code: 1, data: null },
])('the first budget of a project can be sent after the answer %j', async (answer) => {
  const { form, held, selects } = await startChange()
  addCost(form, '5')
  await selects()[0]?.answer(answer)
  expect([form.showOwnFault(), held().sum]).toEqual([false, 5])
  const isSent = (form.inside.options as RecordRules).mayBeSent?.()
  await selects()[1]?.answer(answer)
  expect(await isSent).toBe(true)
})

test('a change that was begun before another was approved is not sent, and may start anew', async () => {
  const { app, form, held, selects } = await startChange()
  await selects()[0]?.answer(budget('旧预算', '100'))
  addCost(form, '5')
  const { mayBeSent } = form.inside.options as RecordRules
  async function send(beizhu: string, xiaoji: string, button?: string) {
    const isSent = mayBeSent?.()
    await selects().at(-1)?.answer(budget(beizhu, xiaoji))
    if (button) await app.tap(button)
    return [await isSent, held().beizhu, held().sum]
  }
  expect(await send('旧预算', '100')).toEqual([true, '旧预算', 105])
  expect(await send('旧预算', '300', '取消')).toEqual([false, '旧预算', 105])
  expect(await send('新预算', '300', '确认')).toEqual([false, '新预算', 300])
  expect(await send('新预算', '300')).toEqual([true, '新预算', 300])
})

test('nothing of a project stays when another is picked, and what is entered meanwhile does', async () => {
  const { cell, form, held, pick, selects } = await startChange()
  await selects()[0]?.answer(budget('一号', '102500000'))
  pick('XM2')
  expect(held()).toEqual({ beizhu: '', shuilv: '', chengbenkongzhihongxian: '', sum: 0 })
  cell('beizhu').enter('我写的')
  addCost(form, '1000')
  await selects()[1]?.answer(budget('二号', '500'))
  expect(held()).toMatchObject({ beizhu: '我写的', shuilv: '9', sum: 1500 })
  pick('XM2')
  expect([held().sum, selects().length]).toEqual([1500, 2])
})

test('an amount that was stored or typed stands until the rows come to another', async () => {
  let form!: Form
  await startApp(() => (form = useForm(budgetChange.useRules?.(() => form))))
  const amount = () => cellBySign(form, 'yusuanjine')
  form.load({
    config: { table_field: [...budgetChangeFields] },
    data: { main: { yusuanjine: '12000000' }, child_ysbg_laowu: [{ kemu: '钢筋', xiaoji: '100.1' }] },
  })
  await settle()
  addCost(form, '')
  await settle()
  expect(amount()?.text).toBe('12000000')
  addCost(form, '0.2')
  await settle()
  expect(amount()?.text).toBe('100.3')
})

test.each([
  [['0.1', '0.2', ''], 0.3],
  [[], 0],
  [['900719925474099.93', '0.01'], '900719925474099.94'],
])('rows of %j add up to %j', (amounts, sum) => {
  const rowData = amounts.map((xiaoji) => ({ xiaoji }))
  const fields = structuredClone([...budgetChangeFields]).map((field) =>
    field.field_sign === 'child_ysbg_cailiao' && field.element === 'List'
      ? { ...field, listData: { ...field.listData, rowData } }
      : field,
  )
  expect(sumBudgetAmount(fields)).toBe(sum)
})

test.each<[string, own: string[], others: string[], total: string]>([
  ['both have added one', ['100', '100', '20'], ['100', '100', '300'], '520'],
  ['the user has only shifted money', ['90', '110'], ['100', '130'], '200'],
  ['the others have only shifted money', ['100', '130'], ['90', '110'], '220'],
])('the total is that of the merged rows, if %s', async (_, own, others, total) => {
  let form!: Form
  await startApp(() => (form = useForm(budgetChange.useRules?.(() => form))))
  const rowsOf = (amounts: string[]) => amounts.map((xiaoji, index) => ({ id: `${index + 1}`, xiaoji }))
  const record = (...amounts: string[]) => ({
    config: { table_field: [...budgetChangeFields] },
    data: { main: { yusuanjine: sumOfAmounts(amounts) }, child_ysbg_laowu: rowsOf(amounts) },
  })
  form.load(record('100', '100'))
  await settle()
  const labour = cellBySign(form, 'child_ysbg_laowu')?.field
  if (labour?.element !== 'List') throw new Error('There is no table')
  touch(labour)
  const [first, second, added] = rowsOf(own)
  Object.assign(labour.listData, {
    rowData: [first, second, ...(added ? [{ ...added, id: undefined }] : [])],
  })
  await settle()
  form.inside.mergePresent(record(...others))
  await settle()
  expect(cellBySign(form, 'yusuanjine')?.text).toBe(total)
})
