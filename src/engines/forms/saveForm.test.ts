import { expect, test, vi } from 'vitest'
import { useForm, type Form, type FormOptions } from '@/engines/forms'
import { Cell } from '@/engines/forms/model/cell'
import { chooseOption } from '@/engines/forms/model/fillRules'
import { field, file, list } from '@/engines/forms/model/samples'
import type { FormField, RecordView } from '@/server'
import { pressBack } from '@/shell'
import { settle, startApp } from '@/testing'
import { saveForm } from './saveForm'

const OK = { code: 1 }
const NEW = { is: 'new', fetchAlike: () => Promise.resolve([]) } as const
const LOG = { data_id: '9', ca_id: '5' }
const flow = { flow: [{ node_id: 'n', step_name: '', step_type: 'approver' }] }

/** Edits a record whose picture has been removed. `steps` tells what its save has done, in order. */
async function startEdit(options: FormOptions = {}) {
  let form!: Form
  const app = await startApp(() => (form = useForm(options)))
  const table_field = [field('File', 'photos'), field('Textbox', 'note', { isRequired: 1 })]
  const stored = (main: RecordView['data']['main']) => ({ config: { table_field }, data: { main } })
  const present = { photos: [file('1')], note: '旧' }
  form.load(stored(present))
  Object.assign(form.fields.value[0] ?? {}, { value: [] })

  const steps: string[] = []
  const save = (sent: Promise<unknown> = Promise.resolve(OK)) =>
    saveForm(form, {
      is: 'saved',
      fetchPresent: () => Promise.resolve(stored(present)),
      getRest() {
        steps.push('flow')
        return flow
      },
      send(content) {
        steps.push('send')
        expect(content).toMatchObject({ ...flow, fields: [{ value: [] }, { field_sign: 'note' }] })
        expect(content.fields.filter(({ isTouched }) => isTouched)).toEqual([])
        return sent
      },
      log: LOG,
    })
  const requests = () => app.sent.map(({ url }) => url.split('/').slice(-2).join('/'))
  return { app, form, present, stored, steps, save, requests }
}

test('files go only after the save, and a failed edit log does not undo it', async () => {
  const { app, steps, save, requests } = await startEdit()
  const saving = save()
  await settle()
  expect([steps, requests()]).toEqual([
    ['flow', 'send'],
    ['file/del', 'form_record/set_record'],
  ])
  expect(app.last().body).toMatchObject({ ...LOG, content: [{ type: 'File', dels: [{ id: '1' }] }] })
  await app.last().answer({ code: 0, msg: '系统繁忙' })
  expect([await saving, app.dialogs().length]).toEqual([expect.objectContaining(flow), 1])
})

test.each([undefined, false, Promise.resolve(undefined)])(
  'what its page has refused is not sent',
  async (rest) => {
    const { form } = await startEdit()
    const send = vi.fn(() => Promise.resolve(OK))
    expect(await saveForm(form, { ...NEW, getRest: () => rest, send })).toBeUndefined()
    expect(send).not.toHaveBeenCalled()
  },
)

test('a failed save takes no file and leaves no log', async () => {
  const { save, requests } = await startEdit()
  await expect(save(Promise.reject(new Error('lost')))).rejects.toThrow('lost')
  expect(requests()).toEqual([])
})

test.each([
  ['saved', 1, ''],
  ['step', 0, '内容已有变动，请核对后再次通过'],
] as const)(
  'with a value that others have changed, too, a "%s" is sent %i times',
  async (is, times, told) => {
    const { app, form, present, stored } = await startEdit()
    new Cell(form.fields.value[1] as FormField).enter('我的')
    const send = vi.fn(() => Promise.resolve(OK))
    await saveForm(form, {
      is,
      fetchPresent: () => Promise.resolve(stored({ ...present, note: '他的' })),
      send,
    })
    expect([send.mock.calls.length, app.toast(), form.cells.value[1]?.text]).toEqual([times, told, '我的'])
  },
)

test('what has been saved can be left without a question', async () => {
  const { app, form, save } = await startEdit()
  new Cell(form.fields.value[1] as FormField).enter('新')
  const saved = save()
  await settle()
  await app.last().answer({ code: 1 })
  await saved
  expect([pressBack('key'), app.dialogs()]).toEqual([false, []])
})

test('Back is held from the first moment of a save', async () => {
  const { app, form, steps } = await startEdit()
  new Cell(form.fields.value[1] as FormField).enter('新')
  form.inside.work.track(new Promise(() => undefined))
  void saveForm(form, { ...NEW, send: () => Promise.resolve(steps.push('send')) })
  await settle()
  expect(pressBack('key')).toBe(true)
  await settle()
  expect([app.toast(), app.dialogs()]).toEqual(['正在处理，再次返回将离开本页', []])
})

test.each<[FormOptions, string]>([
  [{}, 'note不能为空！'],
  [{ missingText: ({ title }) => `请填写${title}!` }, '请填写note!'],
  [{ faultOf: ([photos]) => (photos?.value ? '金额不一致' : undefined) }, '金额不一致'],
])('with %j a save is refused by "%s", before anything is asked', async (options, text) => {
  const { app, form, steps, save } = await startEdit(options)
  Object.assign(form.fields.value[1] ?? {}, { value: '' })
  expect([await save(), steps]).toEqual([undefined, []])
  expect(app.toast()).toBe(text)
})

test('whoever answers for their changes only is not held up by what others left out', async () => {
  const { form, present, stored, steps, save } = await startEdit({ checksChanges: true })
  form.load(stored(Object.assign(present, { photos: [], note: '' })))
  await save()
  expect(steps).toEqual(['flow', 'send'])
})

test.each([true, false])('but has to fill what their own choice asks for (%s)', async (isHidden) => {
  const { app, form } = await startEdit({ checksChanges: true })
  const weather = field('Choice', 'weather', { type: 'single', relationShow: { 雨: ['cost', 'cover'] } })
  const ofNextStep = field('Textbox', 'cost', { isHidden: true, status: '0' })
  const table_field = [weather, ofNextStep, field('Textbox', 'cover', { isHidden })]
  form.load({ config: { table_field }, data: { main: { weather: '晴' } } })
  const [choice] = form.cells.value
  if (choice?.is('Choice')) chooseOption(choice, '雨', form.fields.value)
  const saved = await saveForm(form, { ...NEW, send: () => Promise.resolve(OK) })
  expect([saved, app.toast()]).toEqual([undefined, 'cover不能为空！'])
})

test('a row that was added and left empty is not asked for, since nobody can delete the first one', async () => {
  const { form } = await startEdit()
  const header = [field('Textbox', 'machine', { isRequired: 1 }), field('Money', 'cost')]
  const deviations = list('deviations', [field('Num', 'wall')], [{ pk_id: '', wall: '0.00' }])
  const machines = list('machines', header, [{ pk_id: '', machine: '', cost: '0.00' }])
  form.start({ table_field: [machines, deviations] })
  const saved = await saveForm(form, { ...NEW, send: () => Promise.resolve(OK) })
  expect(saved?.fields).toMatchObject([{ listData: { rowData: [] } }, deviations])
})

test('a photo that went out when the app ended stays, since a record may need it', async () => {
  const table_field = [field('File', 'photos')]
  let form!: Form
  const app = await startApp(() => {
    form = useForm()
    form.start({ table_field })
  })
  const take = (id: string) => {
    form.inside.ownFiles.add(id)
    form.cells.value[0]?.enter([file(id)])
  }
  take('1')
  void saveForm(form, { ...NEW, send: () => new Promise(() => undefined) })
  await settle()
  await app.restart()
  take('2')
  take('3')
  await saveForm(form, { ...NEW, send: () => Promise.resolve(OK) })
  expect(app.sent.map(({ body }) => body)).toEqual([{ id: '2' }])
})
