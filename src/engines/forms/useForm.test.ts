import { expect, test, vi } from 'vitest'
import type { FormField, UserInfoAnswer } from '@/server'
import { useMineStore } from '@/store'
import { settle, startApp } from '@/testing'
import { useUniqueTest } from './fields/useUniqueTest'
import type { FormOptions } from './formTypes'
import { Cell } from './model/cell'
import { field, file, list } from './model/samples'
import { checkedFields, finishEntries, finishSave } from './saveSteps'
import { useForm, type Form } from './useForm'

async function startForm(options: FormOptions = {}) {
  let form!: Form
  let leave!: ReturnType<typeof useUniqueTest>
  const app = await startApp(() => {
    form = useForm(options)
    leave = useUniqueTest(form.inside)
  })
  useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
  const cell = (sign: string) =>
    new Cell(form.fields.value.find((held) => held.field_sign === sign) as FormField & { element: 'Textbox' })
  const load = (table_field: FormField[], main: Record<string, unknown>, tables = {}) =>
    form.load({ config: { table_field }, data: { ...tables, main } })
  return { app, form, leave, cell, load }
}

test('a system source fills only what is untouched and not stored, and a save waits for it', async () => {
  const sourceDataChange = vi.fn()
  const { app, form, cell } = await startForm({ sourceDataChange })
  const table_field = ['free', 'typed', 'stored'].map((name) => field('Textbox', name, { fromId: name }))
  form.start({ table_field }, { stored: '' })
  cell('typed').enter('我打的')
  const submitted = checkedFields(form.inside)
  await settle()
  expect(app.hasMask()).toBe(true)

  for (const request of app.sent) await request.answer({ code: 1, data: { source: '系统' } })
  expect(await submitted).toMatchObject([{ value: '系统' }, { value: '我打的' }, { value: '' }])
  expect(sourceDataChange.mock.calls).toEqual([[{ id: 'free', value: '系统' }]])
  expect(app.hasMask()).toBe(false)
})

test('a system source that was lost on the way is asked again before a save, a refused one is not', async () => {
  const { app, form } = await startForm()
  form.start({ table_field: ['lost', 'refused'].map((name) => field('Textbox', name, { fromId: name })) })
  await app.sent[0]?.fail()
  await app.sent[1]?.answer({ code: 0, msg: '未设置' })
  const submitted = checkedFields(form.inside)
  await app.sent[2]?.answer({ code: 1, data: { source: '系统' } })
  expect([await submitted, app.sent.length]).toMatchObject([[{ value: '系统' }, { value: '' }], 3])
})

test.each([
  ['is free', { code: 1 }, undefined, '新', true, ''],
  ['is taken', { code: 0, msg: '已存在' }, undefined, '', false, '"编号"已存在请重新输入！'],
  ['is refused otherwise', { code: 0, msg: '格式不对' }, undefined, '', false, '格式不对'],
  ['is taken but has been changed since', { code: 0, msg: '已存在' }, '更新', '更新', true, ''],
  ['gets no answer', undefined, undefined, '新', false, '网络连接失败'],
])('a unique value that %s', async (_, answer, typedMeanwhile, value, isWell, told) => {
  const { app, form, leave, cell, load } = await startForm()
  load([field('Textbox', '编号', { isVerify: true })], { 编号: '旧', ca_id: '5' })
  leave(cell('编号'))
  await vi.advanceTimersByTimeAsync(500)
  expect(app.sent).toHaveLength(0)

  cell('编号').enter('新')
  leave(cell('编号'))
  leave(cell('编号'))
  const settling = finishEntries(form.inside)
  await settle()
  expect(app.sent.map(({ body }) => body)).toEqual([
    { ca_id: '5', company_id: '11', field_sign: '编号', field_value: '新', id: '' },
  ])
  if (typedMeanwhile) cell('编号').enter(typedMeanwhile)
  await (answer ? app.last().answer(answer) : app.last().fail())
  expect([await settling, cell('编号').value]).toEqual([isWell, value])
  await vi.waitFor(() => expect(app.toast() + app.dialogs().join()).toContain(told))
})

test('after a save, only the removed files that were the record’s own are deleted', async () => {
  const { app, form, cell, load } = await startForm()
  load(
    [
      field('File', 'own'),
      field('File', 'copied'),
      field('File', 'locked', { status: 0 }),
      field('Association', 'source', { relevance: [{ id: 'copied', val: 'files' }] }),
      list('rows', [field('File', 'receipt')], []),
    ],
    { own: [file('1'), file('2')], copied: [file('3')], locked: [file('4')] },
    { rows: [{ id: '9', receipt: file('5') }] },
  )
  for (const sign of ['copied', 'locked', 'rows']) cell(sign).empty()
  cell('own').enter([file('2')])
  await settle()
  expect(app.sent).toHaveLength(0)

  finishSave(form.inside)
  await settle()
  expect(app.sent.map(({ body }) => body)).toEqual([{ id: '1' }, { id: '5' }])
  await app.last().answer({ code: 0, msg: '文件不存在' })
  expect([app.dialogs(), app.reported]).toEqual([[], []])
})

test('what a photo has read outlasts what others have changed, and stands in no edit log', async () => {
  const { form, cell, load } = await startForm()
  const table_field = ['金额', '备注', '项目'].map((name) => field('Textbox', name))
  load(table_field, { 金额: '1' })
  cell('金额').enter('2')
  form.restartChanges()
  cell('备注').enter('重拍')
  expect(form.inside.versions.getChanges()).toMatchObject([{ title: '备注' }])
  form.inside.mergePresent({ config: { table_field }, data: { main: { 金额: '1', 项目: '甲' } } })
  expect(form.fields.value.map(({ value }) => value)).toEqual(['2', '重拍', '甲'])
})

test('values, and what is given for them, can go by the id of their fields', async () => {
  const { app, form } = await startForm({ valueKey: 'id' })
  const unsigned = (id: string) => ({ ...field('Textbox', id, { fromId: id }), field_sign: 'no' })
  const table_field = [unsigned('number'), unsigned('seller')]
  const values = () => form.fields.value.map(({ value }) => value)
  form.load({ config: { table_field }, data: { main: { number: '007', seller: '宏达' } } })
  expect(values()).toEqual(['007', '宏达'])
  form.start({ table_field }, { number: '008' })
  await settle()
  expect([values(), app.sent.map(({ body }) => body)]).toMatchObject([['008', ''], [{ formId: 'seller' }]])
})

test('the flow hears of each other value of a condition, and of a picked project', async () => {
  const refeFlowFun = vi.fn()
  const { form, cell } = await startForm({ refeFlowFun })
  const table_field = ['amount', 'note', 'project_sn'].map((name) => field('Textbox', name))
  form.start({ table_field, condition_field: ['amount', 'origin_dept'] })
  const steps = [
    () => cell('note').enter('备注'),
    () => cell('amount').enter('5'),
    () => cell('amount').enter('5'),
    form.inside.includeProject,
  ]
  for (const step of steps) {
    await settle()
    step()
  }
  await settle()
  expect(refeFlowFun.mock.calls).toEqual([
    [{ amount: '5', origin_dept: '7' }],
    [{ amount: '5', origin_dept: '7', project_sn: '' }],
  ])
})

test.each([
  [true, {}, { origin_dept: '7' }],
  [undefined, {}, {}],
  // No field of the form holds this condition.
  [undefined, { origin_dept: '9' }, { origin_dept: '9' }],
])('with asksForStarter %s, an edit of %j is routed by %j', async (asksForStarter, main, conditions) => {
  const { form } = await startForm({ asksForStarter })
  form.load({ config: { table_field: [], condition_field: ['origin_dept'] }, data: { main } })
  expect(form.conditions.value).toEqual(conditions)
})

const YESTERDAY = ['2026-05-20', '10:00']

test.each<[string, (form: Form) => unknown, string[], string?]>([
  ['nothing was entered', () => undefined, ['2026-05-21', '07:00']],
  [
    'nothing was entered until the afternoon',
    () => undefined,
    ['2026-05-20', '16:30'],
    '2026-05-20T16:30+08:00',
  ],
  ['something was entered', (form) => form.cells.value[2]?.enter('晴'), YESTERDAY],
])('a new form that was left open, where %s', async (_, act, expected, back = '2026-05-21T07:00+08:00') => {
  const { form } = await startForm()
  const times = [
    field('Data', 'date', { dataType: 'date', defaultTime: true }),
    field('Data', 'time', { defaultTime: true }),
  ]
  form.start({ table_field: [...times, field('Textbox', 'weather'), field('File', 'photos')] })
  const { value: cells } = form.cells
  act(form)
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  vi.setSystemTime(new Date(back))
  isHidden.mockReturnValue(false)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(form.cells.value.slice(0, 2).map(({ text }) => text)).toEqual(expected)
  // The wheel over the form was left open, too.
  cells[0]?.enter('2026-06-01')
  expect(form.cells.value[0]?.text).toBe('2026-06-01')
})
