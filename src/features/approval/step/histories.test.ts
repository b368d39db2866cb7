// Random histories of an approver who decides over a bad network, while others and they themselves act at a PC.
// HISTORIES=20000 lets it run longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { defineComponent, type Component } from 'vue'
import { field } from '@/engines/forms/model/samples'
import { SECOND } from '@/lib'
import type { Approval, Handover, UserInfoAnswer } from '@/server'
import { definePages, onShow, openPaths, pressBack, push, usePage } from '@/shell'
import { useMineStore } from '@/store'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import Examine from '../pages/home/examine.vue'
import ApprovalTemplates from '../pages/workbench/approvalTemplates.vue'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 15)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
/** What becomes of a decision that is sent. On a good network, it is always the first of these. */
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const
const [ASKED, WAITING, VOIDED, PASSED] = [0, 1, 10, 100]
/** The status that a decision gives the user's own mark. A decision without a status adds a node instead. */
const MARKS: Record<string, number | undefined> = {
  ...{ doApprove: PASSED, defer: ASKED, back: 2, turn: 20 },
  ...{ before: undefined, after: undefined, read: undefined },
}
const MORE: Record<string, string> = {
  前加签: 'before',
  后加签: 'after',
  送阅: 'read',
  驳回: 'back',
  移办: 'turn',
}

function playServer() {
  const main: Record<string, unknown> = { 事由: '0', 备注: '0' }
  const taken: { deed: string; text: string; record: string }[] = []
  let lastId = 0

  function newStep(node_id = '', user = '7', step_type = 'approver') {
    const id = String(++lastId)
    return { id, node_id: node_id || id, user, step_type, status: WAITING, attr_info: '' }
  }
  let flow = [newStep()]

  /** Adds steps. Then the first approver who has not decided is asked. Readers hold up nobody. */
  function insert(place: number, ...steps: typeof flow): void {
    flow.splice(place, 0, ...steps)
    const open = flow.filter(({ status, step_type }) => status <= WAITING && step_type === 'approver')
    for (const step of open) step.status = step === open[0] ? ASKED : WAITING
  }

  function start(): void {
    flow = [{ ...newStep('发起', '8'), status: PASSED }]
    insert(1, newStep(), newStep())
  }

  /** Gives the reason if the server refuses the decision. */
  function take(deed: string, sent: Partial<Approval & Handover & { node_id: string }>): string | undefined {
    const { run_flow_step_id, attr_info = '', memo = attr_info, node_id, table_field = [] } = sent
    const step = flow.find(({ id }) => id === run_flow_step_id)
    if (!step) return '流程不存在'
    const status = MARKS[deed]
    if (status === undefined && flow.some((held) => held.node_id === node_id)) return undefined
    if (step.status !== ASKED) return '该步骤已处理'
    for (const { field_sign, value } of table_field) main[field_sign] = value
    taken.push({ deed, text: memo, record: deed === 'doApprove' ? Object.values(main).join() : '' })
    if (status !== undefined) Object.assign(step, { status, attr_info: memo })
    const added = newStep(node_id, '9', deed === 'read' ? 'notifier' : 'approver')
    insert(flow.indexOf(step) + (deed === 'after' ? 1 : 0), ...(status === undefined ? [added] : []))
    return undefined
  }

  function read(run_flow_step_id?: string) {
    const step = flow.find(({ id }) => id === run_flow_step_id)
    const table_field = [field('Textbox', '事由', { status: '0' }), field('Textbox', '备注')]
    const nodes = flow.map(({ id, node_id, user, step_type, ...mark }) => ({
      ...{ id, run_flow_id: id, node_id, step_name: node_id, step_type },
      mem: [{ audit_user_id: user, ...mark }],
    }))
    const config = { app_type: 2, app_table: {}, table_field }
    return step && { base: { approve: step.status === ASKED ? 1 : 0 }, config, data: { main }, flow: nodes }
  }

  const findDue = () => flow.find(({ user, status }) => user === '7' && status === ASKED)
  return { main, taken, findDue, start, take, read }
}

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const server = playServer()
  const steps = [`FIRST_SEED=${seed}`]
  const log = (text: string) => void steps.push(text)
  const about = () => steps.join('\n')
  let [lastText, isLineWeak] = [0, draw(2) === 0]
  const newText = () => `文${++lastText}`
  /** What the user has entered on each open page and not sent yet, by the names of the inputs. */
  const typed: Map<string | null, string>[] = []
  /** The user's last decision. */
  let last = { deed: '', text: '', record: '' }
  /** What the app has said during the present step of the history. */
  let words = ''

  const topPage = () => [...document.querySelectorAll('[data-page]')].at(-1)
  const find = (selector: string) =>
    [...(topPage()?.querySelectorAll<HTMLInputElement>(selector) ?? [])].at(-1)

  async function answer({ url, body, ...request }: SentRequest): Promise<void> {
    const deed = url.split('/').at(-1) ?? ''
    const sent = body as Parameters<typeof server.take>[1]
    if (!(deed in MARKS)) {
      const data = deed === 'approve' ? server.read(sent.run_flow_step_id) : null
      if (isLineWeak && draw(3) === 0) return request.fail()
      return request.answer(data === undefined ? { code: 0, msg: '流程不存在' } : { code: 1, data })
    }
    const [fate, decided] = [FATES[isLineWeak ? draw(FATES.length) : 0] ?? 'lost', last]
    log(`  ${deed} ${decided.text}: ${fate}`)
    if (fate === 'refused') return request.answer({ code: 0, msg: '系统繁忙' })
    function take() {
      const msg = server.take(deed, sent)
      const own = server.taken.filter(({ text }) => text === decided.text)
      if (!msg && deed !== 'defer') expect(own, about()).toEqual([decided])
      return msg ? { code: 0, msg } : { code: 1, msg: '办理成功' }
    }
    if (fate === 'late') setTimeout(take, draw(20) * SECOND)
    const envelope = fate === 'late' || fate === 'lost' ? undefined : take()
    if (fate === 'answered' && envelope) await request.answer(envelope)
    else if (fate !== 'silent') await request.fail()
  }

  /** Answers requests and questions until the page takes taps again. Now and then the user goes back instead. */
  async function wait(): Promise<void> {
    for (let isBusy = true; isBusy;) {
      await settle()
      for (const request of app.sent.splice(0)) await answer(request)
      const question = openPaths().at(-1)?.includes('popup') && app.dialogs().at(-1)
      const text = question || app.toast()
      if (text && !words.endsWith(text)) log(`  ${text}`)
      words += text
      if (/^..成功$/.test(text)) expect(server.taken, about()).toContainEqual(last)
      if (question) await app.tap(text.includes('再提交') ? '不用了' : '确认')
      await vi.advanceTimersByTimeAsync(SECOND)
      isBusy = Boolean(question) || app.sent.length > 0 || document.querySelector('.mask') !== null
      if (isBusy && draw(60) === 0) goBack()
    }
  }

  function goBack(): void {
    log('back')
    pressBack('key')
  }

  function actElsewhere(): void {
    const deed = ['change', 'start', 'repeal', 'doApprove', 'back', 'turn'][draw(6)] ?? ''
    const [text, due] = [newText(), server.findDue()]
    log(`PC: ${deed} ${text}`)
    if (deed === 'change') server.main.事由 = text
    else if (deed === 'start') server.start()
    else if (due && deed === 'repeal') due.status = VOIDED
    else if (due) server.take(deed, { run_flow_step_id: due.id, memo: text })
  }

  function open(): void {
    if (!server.findDue()) server.start()
    const id = server.findDue()?.id ?? ''
    log(`open ${id}`)
    function infoGenreChange() {
      // The server sends another to-do to whoever has only sent it to be read.
      if (last.deed !== 'read' && server.findDue()?.id === id) steps.unshift('A to-do has gone too early')
    }
    push('pages/home/examine', { run_flow_id: id, run_flow_step_id: id }, { infoGenreChange })
  }

  function expectTyped(): void {
    for (const [name, text] of typed[openPaths().length - 1] ?? [])
      expect(find(`[aria-label="${name}"]`)?.value ?? text, about()).toBe(text)
  }

  async function enter(name: string): Promise<string> {
    expectTyped()
    const input = find(`[aria-label="${name}"]`) ?? expect.fail(`No input is called ${name}\n${about()}`)
    const text = input.value && draw(2) === 0 ? input.value : newText()
    log(`${name} ${text}`)
    vi.advanceTimersByTime(1)
    input.focus()
    Object.assign(input, { value: text }).dispatchEvent(new Event('input'))
    input.blur()
    ;(typed[openPaths().length - 1] ??= new Map()).set(name, text)
    await settle()
    return text
  }

  async function submit(deed: string, name: string, button: string, record = ''): Promise<void> {
    last = { deed, text: await enter(name), record }
    vi.advanceTimersByTime(1)
    find(button)?.click()
  }

  async function decide(): Promise<void> {
    const record = [find('.kw-field-text')?.textContent, find('[aria-label=备注]')?.value].join()
    const isPass = draw(3) > 0
    await app.tap(isPass ? '通过' : '暂缓')
    const button = '.kw-popup:not(.leaving) .confirm'
    if (isPass) await submit('doApprove', '您的审批意见', button, record)
    else await submit('defer', '暂缓原因?', button)
  }

  async function chooseMore(): Promise<void> {
    await app.tap('更多')
    await app.tap(Object.keys(MORE)[draw(5)] ?? '')
  }

  async function act(): Promise<void> {
    find('.title + .kw-row')?.click()
    await wait()
    const action = find('h1')?.textContent ?? ''
    await submit(MORE[action] ?? '', `${action}原因`, 'footer button')
  }

  const app = await startApp()
  useMineStore().setUserInfo({ user: { id: '7' }, company: { id: '11' } } as UserInfoAnswer)
  const page = (component: unknown) => ({ settings: {}, component: component as Component })
  const picker = (answer: unknown) =>
    defineComponent(() => {
      const { close } = usePage(openPaths().at(-1) as 'pages/workbench/choiceList')
      onShow(() => close(answer as string))
      return () => null
    })
  definePages({
    'pages/home/examine': page(Examine),
    'pages/workbench/approvalTemplates': page(ApprovalTemplates),
    'pages/workbench/choiceList': page(picker('发起')),
    'pages/workbench/bringbackList': page(picker({ value: [{ id: '9', username: '其他' }] })),
  })

  for (let step = 0; step < 10; step++) {
    words = ''
    const [path, deed] = [openPaths().at(-1), draw(12)]
    if (deed === 0) isLineWeak = !isLineWeak
    else if (deed === 1) actElsewhere()
    else if (deed === 2) await app.restart()
    else if (deed === 3) goBack()
    else if (path === 'pages/workbench/approvalTemplates') await act()
    else if (path !== 'pages/home/examine') open()
    else if (!find('footer button')) goBack()
    else if (deed < 6) await enter('备注')
    else if (deed < 8) await chooseMore()
    else await decide()
    await wait()
    // Whatever is late has arrived before somebody goes on, and they have read what the app says of it.
    await vi.advanceTimersByTimeAsync(20 * SECOND)
    await wait()
    // A record that the user can no longer decide is only shown, without inputs.
    if (path === 'pages/home/examine' && !find('footer button')) typed.length = 0
    // A dialog may have taken the place of a page that the user has left.
    const pages = openPaths().filter((open) => !open.includes('popup'))
    const lost = typed.splice(pages.length).flatMap((inputs) => [...inputs])
    if (!words) expect(lost, about()).toEqual([])
    expectTyped()
    expect(steps[0], about()).toBe(`FIRST_SEED=${seed}`)
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is told as decided is there, once, and as it was read',
  playHistory,
)
