import { expect, test } from 'vitest'
import { cellBySign, touch, useForm, type Form } from '@/engines/forms'
import type { UserInfoAnswer } from '@/server'
import { useMineStore } from '@/store'
import { startApp } from '@/testing'
import { budgetChange, sumBudgetAmount } from './budgetChange'
import { budgetChangeFields } from './budgetChangeFields'

const SOURCE = '/api/systemSource/source'
const SELECT = '/application/budget_change/select'

const budget = (beizhu: string, xiaoji: string) => ({
  code: 1,
  data: { main: { beizhu, shuilv: '9', chengbenkongzhihongxian: 0 }, labor: [{ kemu: '钢筋', xiaoji }] },
})

/** A new budget change, whose project the server has just named. */
async function startChange() {
  let form!: Form
  const app = await startApp(() => {
    useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
    form = useForm(budgetChange.useRules?.(() => form))
  })
  form.start({ table_field: [...budgetChangeFields] })
  const requests = (path: string) => app.sent.filter(({ url }) => url.includes(path))
  const asked = requests(SOURCE).find(({ body }) => (body as { formId: string }).formId === 'source_prj_code')
  await asked?.answer({ code: 1, data: { source: 'XM1' } })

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
    cell('project_sn').set(project_sn)
    void form.options.bringbackChange?.({ id: cell('xiangmumingcheng').field.id, back: { project_sn } })
  }
  return { cell, held, pick, selects: () => requests(SELECT) }
}

test("the current project's budget leaves what has been typed; that of a picked one replaces it", async () => {
  const { cell, held, pick, selects } = await startChange()
  cell('beizhu').set('我写的')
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

test('rows that two people have added both count', async () => {
  let form!: Form
  await startApp(() => (form = useForm(budgetChange.useRules?.(() => form))))
  const record = (yusuanjine: string, ...amounts: string[]) => ({
    config: { table_field: [...budgetChangeFields] },
    data: { main: { yusuanjine }, child_ysbg_laowu: amounts.map((xiaoji) => ({ id: xiaoji, xiaoji })) },
  })
  form.load(record('1', '1'))
  const [labour, sum] = [cellBySign(form, 'child_ysbg_laowu')?.field, cellBySign(form, 'yusuanjine')]
  if (labour?.element !== 'List') throw new Error('There is no table')
  touch(labour)
  labour.listData.rowData.push({ xiaoji: '20' })
  sum?.write('21')
  await form.takeNewer(record('301', '1', '300'))
  expect(cellBySign(form, 'yusuanjine')?.text).toBe('321')
})
