import { expect, test, vi } from 'vitest'
import type { FlowNode, UserInfoAnswer } from '@/server'
import { noteOutdated, storage } from '@/shell'
import { useMineStore } from '@/store'
import { settle, startApp } from '@/testing'
import { useFlowPreview, type FlowPreview } from './useFlowPreview'
import type { FlowOptions } from './useRecomputedFlow'

const node = (node_id: string, mem: FlowNode['mem'], step_type = 'approver') => ({
  node_id,
  step_name: '',
  step_type,
  mem,
})
const route = (name: string) => ({ code: 1, data: [node(name, [])] })
const SUBJECT = {
  company_id: '11',
  uid: '7',
  ca_id: '5',
  app_type: 2,
  flow_condition: { amount: 1 },
} as const

async function startPreview(options?: FlowOptions) {
  let preview!: FlowPreview
  const app = await startApp(() => {
    useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
    preview = useFlowPreview(options)
  })
  return { app, preview }
}

test('only the request waits, and only the newest answer counts', async () => {
  const { app, preview } = await startPreview()
  preview.start(SUBJECT)
  preview.refeFlow({ amount: 2 })
  await vi.advanceTimersByTimeAsync(400)
  preview.refeFlow({ amount: 3 })
  await vi.advanceTimersByTimeAsync(499)
  expect(app.sent).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(app.last().body).toMatchObject({ flow_condition: { amount: 3 } })

  await app.last().answer(route('new'))
  await app.sent[0]?.answer(route('old'))
  expect(await preview.flowForSave()).toMatchObject({ flow: [{ node_id: 'new' }] })
  expect(app.sent).toHaveLength(2)
})

test('a save gets the flow of the present conditions, or none', async () => {
  const { app, preview } = await startPreview()
  preview.start(SUBJECT)
  await app.last().answer(route('small'))

  preview.refeFlow({ amount: 9 })
  const refused = preview.flowForSave()
  await settle()
  expect(app.hasMask()).toBe(true)
  await app.last().fail()
  expect([await refused, app.hasMask(), app.dialogs().length]).toEqual([false, false, 1])

  const second = preview.flowForSave()
  preview.refeFlow({ amount: 10 })
  await app.last().answer(route('outdated'))
  await app.last().answer(route('large'))
  expect(await second).toMatchObject({ flow: [{ node_id: 'large' }] })
  await vi.advanceTimersByTimeAsync(1000)
  expect(app.sent).toHaveLength(4)

  noteOutdated()
  await app.tap('确认')
  expect(await preview.flowForSave()).toMatchObject({ flow: [{ node_id: 'large' }] })
  await app.last().fail()
  expect([app.sent.length, preview.hasFailed.value]).toEqual([5, false])
})

test.each([
  [true, 'picked'],
  [false, 'current'],
])('with followsProject %s, the flow is that of the %s project', async (followsProject, project_sn) => {
  const { app, preview } = await startPreview({ followsProject })
  preview.start({ ...SUBJECT, project_sn: 'current' })
  preview.refeFlow({ project_sn: 'picked' })
  await vi.advanceTimersByTimeAsync(500)
  expect(app.last().body).toMatchObject({ project_sn, flow_condition: { project_sn: 'picked' } })
})

test('a flow that has come at the second try has not failed, though the first try ends last', async () => {
  const { app, preview } = await startPreview()
  preview.start(SUBJECT)
  noteOutdated()
  await settle()
  await app.sent[0]?.fail()
  expect(preview.hasFailed.value).toBe(true)
  await app.sent[1]?.answer(route('new'))
  expect(preview.hasFailed.value).toBe(false)
})

test('a circulation is never recomputed', async () => {
  const { app, preview } = await startPreview()
  preview.start({ ...SUBJECT, app_type: 1 })
  await app.last().answer(route('readers'))
  preview.refeFlow({ amount: 2 })
  expect(await preview.flowForSave()).toMatchObject({ flow: [{ node_id: 'readers' }] })
})

test('remembered people return to open nodes only; what was removed stays removed', async () => {
  const { app, preview } = await startPreview()
  const [known, preset, fixed] = [{ workNo: '1' }, { user_id: '2' }, { user_id: '3' }]
  const remembered = { range: { approvals: [known], 0: { user_id: 'former' } } }
  storage.set('11flowStorge', { open: remembered, fixed: remembered, readers: remembered })
  const readers = node('readers', { multi: '0', 0: { user_id: '1' }, range: { 1: preset } }, 'notifier')
  const data = [
    node('open', { multi: true }),
    node('fixed', [fixed]),
    node('new', { multi: true, range: {} }),
    readers,
  ]

  preview.start(SUBJECT)
  await app.last().answer({ code: 1, data })
  async function peopleSent() {
    const { flow } = (await preview.flowForSave()) || {}
    return flow?.map(({ mem }) => mem)
  }
  expect(await peopleSent()).toEqual([[known], [fixed], undefined, [known, { ...preset, workNo: '2' }]])

  preview.deleApprovals(readers, 1)
  preview.deleApprovals(readers, 0)
  preview.refeFlow({ amount: 2 })
  const sent = peopleSent()
  await app.last().answer({ code: 1, data })
  expect((await sent)?.at(-1)).toEqual([])
  expect(storage.get('11flowStorge')).toMatchObject({
    open: remembered,
    readers: { range: { approvals: [] } },
  })
  expect(preview.nodes.value).toEqual(data)
})

test('a new flow keeps people added to the running flow meanwhile, but nobody who has handed it on', async () => {
  const { app, preview } = await startPreview()
  const running = (user_id: string) => [node('open', [{ user_id }])]
  preview.start(SUBJECT, running('1'))
  preview.refeFlow({ amount: 2 })
  preview.noteRunningFlow([node('open', [{ user_id: '1', status: 20 }, { user_id: '2' }])])
  const sent = preview.flowForSave()
  await app.last().answer({ code: 1, data: [node('open', { multi: true })] })
  expect(await sent).toMatchObject({ flow: [{ mem: [{ workNo: '2' }] }] })
})

test.each([
  ['is under way keeps its flow', 0, undefined],
  ['was sent back needs a new one', 2, [expect.objectContaining({ node_id: 'open' })]],
])('a record that is modified and %s', async (_, status, flow) => {
  const { app, preview } = await startPreview()
  preview.start(SUBJECT, [node('open', [{ user_id: '1', status }])])
  await app.last().answer({ code: 1, data: [node('open', [{ user_id: '1' }])] })
  expect(await preview.flowForSave()).toEqual({ flow })
})
