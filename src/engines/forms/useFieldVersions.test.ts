import { expect, test, vi } from 'vitest'
import type { FormField, ListRow } from '@/server'
import { pressBack } from '@/shell'
import { startApp } from '@/testing'
import type { FormOptions } from './formTypes'
import { touch } from './model/cell'
import { field, list } from './model/samples'
import { loadTestEngine } from './script/testEngine'
import { useForm, type Form } from './useForm'

/** A form that loads the record from the `server` each time its page opens. */
async function startEdit(
  server: {
    fields: FormField[]
    condition_field?: string[]
    table_js?: string
    main: Record<string, unknown>
    明细?: ListRow[]
  },
  options: FormOptions = {},
) {
  let form!: Form
  const app = await startApp(() => {
    form = useForm(options)
    const { fields: table_field, condition_field, table_js, ...data } = server
    form.load({ config: { table_field, condition_field, table_js }, data })
  })
  return { getForm: () => form, reload: () => app.restart() }
}

test('what was typed comes back to its fields, also where the form has got others meanwhile', async () => {
  // Headings may share an id.
  const headings = ['付款', '收款'].map((title) => ({ ...field('Caption', 'caption'), title }))
  const fieldsOf = (names: string) => [...Array.from(names, (name) => field('Textbox', name)), ...headings]
  const server = { fields: fieldsOf('甲乙丙'), main: { 甲: '1', 乙: '2' } }
  const { getForm, reload } = await startEdit(server)
  for (const cell of getForm().cells.value.slice(0, 3)) cell.enter('我打的')
  server.fields = fieldsOf('新丙甲')
  await reload()
  const typed = { value: '我打的' }
  expect(getForm().fields.value).toMatchObject([
    { value: '' },
    typed,
    typed,
    { title: '付款' },
    { title: '收款' },
  ])
  const changes = getForm().inside.versions.getChanges()
  expect(changes.map(({ title }) => title)).toEqual(['丙', '甲'])
})

test('a new row that was on its way when the app ended is there once', async () => {
  const fields = [list('明细', [field('Num', '数量')], [])]
  const server = { fields, main: {}, 明细: [] as ListRow[] }
  const { getForm, reload } = await startEdit(server)
  const [table] = getForm().fields.value
  if (table?.element !== 'List') throw new Error('There is no table')
  table.listData.rowData.push({ pk_id: '', 数量: '500' })
  touch(table)
  getForm().inside.versions.noteSending()
  // A slow server stores the row after the first reload.
  await reload()
  server.明细 = [{ id: '9', pk_id: '9', 数量: '500' }]
  await reload()
  expect(getForm().fields.value).toMatchObject([{ listData: { rowData: [{ id: '9', 数量: '500' }] } }])
  // No log has heard of it.
  expect(getForm().inside.versions.getChanges()).toMatchObject([{ dels: [], adds: [{ 数量: '500' }] }])
})

test('the flow follows a picked project, and what was computed from typed values, also after a reload', async () => {
  const fields = [...['单价', '总额'].map((name) => field('Money', name)), field('Textbox', 'project_sn')]
  const server = { fields, condition_field: ['总额'], main: { 单价: '1', 总额: '100', project_sn: 'XM1' } }
  const refeFlowFun = vi.fn()
  const { getForm, reload } = await startEdit(server, { refeFlowFun })
  await reload()
  expect(refeFlowFun).not.toHaveBeenCalled()
  const [price, total, project] = getForm().cells.value
  price?.enter('600')
  total?.compute('60000')
  project?.enter('XM2')
  await reload()
  expect(refeFlowFun).toHaveBeenLastCalledWith({ 总额: '60000', project_sn: 'XM2' })
})

test('the script hears of what is typed after a reload', async () => {
  await loadTestEngine()
  const table_js = `var [count, sum] = document.querySelectorAll('input')
    count.addEventListener('input', () => {
      sum.value = count.value * 3
      sum.dispatchEvent(new Event('input'))
    })`
  const fields = [field('Num', '数量'), field('Num', '总价')]
  const { getForm, reload } = await startEdit({ fields, table_js, main: { 数量: '1', 总价: '3' } })
  getForm().cells.value[0]?.enter('2')
  await reload()
  const [count, sum] = getForm().cells.value
  count?.enter('5')
  getForm().inside.script.hear('input', count?.key ?? '')
  expect(sum?.text).toBe('15')
})

test('a draft is asked about while its form has not loaded, and not once that is blank again', async () => {
  const table_field = [field('Textbox', '事由')]
  let isLoaded = true
  let form!: Form
  const app = await startApp(() => {
    form = useForm()
    if (isLoaded) form.start({ table_field })
  })
  form.cells.value[0]?.enter('打了很久')
  isLoaded = false
  await app.restart()
  expect([pressBack('key'), pressBack('key')]).toEqual([true, true])
  form.start({ table_field })
  form.start({ table_field })
  expect(pressBack('key')).toBe(false)
})
