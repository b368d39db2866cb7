// Random histories of budget changes over a bad network, while colleagues' changes are approved. HISTORIES=20000 lets it run
// longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { cellBySign, saveForm, touch, useForm, type Form } from '@/engines/forms'
import type { RecordRules } from '@/engines/records'
import { SECOND, textOf } from '@/lib'
import type { FormField, UserInfoAnswer } from '@/server'
import { relaunch } from '@/shell'
import { useMineStore } from '@/store'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { budgetChange } from './budgetChange'
import { budgetChangeFields } from './budgetChangeFields'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const PROJECT_FIELD = 'nD6gAYn4Bbi'
const LABOUR = 'child_ysbg_laowu'

const rowsIn = (fields: readonly FormField[]) =>
  fields.flatMap((field) =>
    field.element === 'List' ? field.listData.rowData.map(({ xiaoji }) => textOf(xiaoji)) : [],
  )

const sumOf = (amounts: string[] = []) => amounts.reduce((sum, amount) => sum + Number(amount), 0)

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const steps = [`FIRST_SEED=${seed}`]
  const about = () => steps.join('\n')
  /** The amounts in the budget of each project. No two rows have the same amount. */
  const budgets = new Map(['XM1', 'XM2'].map((project, index) => [project, [String(index + 1)]]))
  let lastAmount = 2
  let own = new Set<string>()
  /** What the server has just refused. Nobody could tell a budget that is refused twice from one that is missing. */
  const refused = new Set<string>()
  let isLineWeak = false
  let form!: Form
  const app = await startApp(() => {
    useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
    form = useForm(budgetChange.useRules?.(() => form))
    form.start({ table_field: [...budgetChangeFields] })
  })
  const cell = (sign: string) => cellBySign(form, sign)
  const project = () => cell('project_sn')?.text ?? ''

  async function answer(request: SentRequest): Promise<void> {
    if (isLineWeak && draw(2) === 0) return request.fail()
    if (!refused.delete(request.url) && draw(15) === 0) {
      refused.add(request.url)
      return request.answer({ code: 0, msg: '系统繁忙' })
    }
    const { formId } = (request.body ?? {}) as { formId?: string }
    const source = formId === 'source_prj_code' ? 'XM1' : ''
    const asked = new URL(request.url).searchParams.get('project_sn') ?? ''
    const labor = budgets.get(asked)?.map((xiaoji) => ({ kemu: xiaoji, xiaoji }))
    const main = { shuilv: '9', yusuanjine: String(sumOf(budgets.get(asked))) }
    await request.answer({ code: 1, data: formId ? { source } : { main, labor } })
  }

  async function serve(): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) await answer(request)
    for (const text of app.dialogs()) {
      const isAgreed = !text.includes('重新填写') || draw(2) === 0
      steps.push(`${text} ${isAgreed}`)
      if (isAgreed && text.includes('重新填写')) own.clear()
      await app.tap(isAgreed ? '确认' : '取消')
    }
  }

  async function wait(): Promise<void> {
    for (let second = 0; second < 3; second++) {
      await serve()
      await vi.advanceTimersByTimeAsync(SECOND)
    }
  }

  function pick(): void {
    const sn = draw(2) === 0 ? 'XM1' : 'XM2'
    steps.push(`pick ${sn}`)
    if (project() && sn !== project()) own.clear()
    cell('project_sn')?.enter(sn)
    cell('xiangmumingcheng')?.enter(sn)
    void form.inside.options.bringbackChange?.({ id: PROJECT_FIELD, back: { project_sn: sn } })
  }

  function addRow(): void {
    const labour = cell(LABOUR)?.field
    if (labour?.element !== 'List') return
    const xiaoji = String(++lastAmount)
    steps.push(`row ${xiaoji}`)
    touch(labour)
    labour.listData.rowData.push({ kemu: xiaoji, xiaoji })
    own.add(xiaoji)
  }

  function approveOther(): void {
    const sn = draw(2) === 0 ? 'XM1' : 'XM2'
    steps.push(`approve ${lastAmount + 1} in ${sn}`)
    budgets.get(sn)?.push(String(++lastAmount))
  }

  async function restart(): Promise<void> {
    steps.push('restart')
    await app.restart()
  }

  async function save(): Promise<void> {
    steps.push('save')
    isLineWeak = draw(2) === 0
    for (const sign of ['xiangmumingcheng', 'jishuifangshi', 'shuilv', 'chengbenkongzhihongxian'])
      cell(sign)?.enter('9')
    const { mayBeSent } = form.inside.options as RecordRules
    let sent: FormField[] | undefined
    let isRunning = true as boolean
    const saving = saveForm(form, {
      is: 'new',
      fetchAlike: () => Promise.resolve([]),
      getRest: async () => (await mayBeSent?.()) !== false,
      send: ({ fields }) => Promise.resolve((sent = fields)),
    })
    void saving.catch(() => undefined).finally(() => (isRunning = false))
    while (isRunning) await wait()
    isLineWeak = false
    if (!sent) return
    const expected = [...(budgets.get(project()) ?? []), ...own]
    expect(rowsIn(sent), about()).toEqual(expected)
    const sum = sent.find(({ field_sign }) => field_sign === 'yusuanjine')?.value
    expect(Number(sum), about()).toBe(sumOf(expected))
    steps.push('saved')
    own = new Set()
    relaunch('pages/index')
    await wait()
  }

  const deeds = [pick, pick, addRow, addRow, approveOther, restart, save, save]
  for (let step = 0; step < 14; step++) {
    isLineWeak = draw(3) === 0
    await Promise.resolve(deeds[draw(deeds.length)]?.())
    if (draw(3) > 0) await wait()
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is sent is the present budget, with what the user has added',
  playHistory,
)
