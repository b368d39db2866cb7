// Random histories of new records that somebody sends over a bad network, from a phone and a PC. HISTORIES=20000 lets it run
// longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { askOwnFlows } from '@/engines/approval'
import { SECOND, textOf } from '@/lib'
import { apiRequest, type FormField } from '@/server'
import { definePages, pressBack, push, relaunch, type PagePath } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { field } from './model/samples'
import { saveForm } from './saveForm'
import { useForm, type Form } from './useForm'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const PAGE_SIZE = 10
const FATES = ['answered', 'refused', 'lost', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const

interface Held {
  flow: number
  /** Each application counts its own records. */
  id: string
  isPurchase: boolean
  text: string
}

const definition = () => [field('Textbox', '事由'), field('Money', '金额')]

async function startHistory(seed: number) {
  const draw = drawFrom(seed)
  let lastFlow = 0
  const lastIds = { purchase: 0, other: 0 }
  let lastText = 0
  const held: Held[] = []
  function take(text: string, isPurchase = true): void {
    const id = String(++lastIds[isPurchase ? 'purchase' : 'other'])
    held.unshift({ flow: ++lastFlow, id, isPurchase, text })
  }
  for (let count = draw(14); count > 0; count--) take(`旧${count}`, draw(2) === 0)

  let form!: Form
  let fetchAlike!: ReturnType<typeof askOwnFlows>
  const app = await startApp(() => {
    form = useForm()
    begin()
  })

  const steps: string[] = []
  /** The phone may not notice that its connection is dead. Then all requests fail. */
  let isOffline = false
  let isAllRead = true

  function begin(): void {
    form.start({ table_field: definition() })
    fetchAlike = askOwnFlows({ company_id: '1', uid: '1' })
  }

  const shown = () => form.cells.value[0]?.text ?? ''

  async function answer(request: SentRequest, isWeak: boolean): Promise<void> {
    if (isOffline) return request.fail()
    if (request.url.endsWith('/save')) {
      const text = textOf((request.body as FormField[])[0]?.value)
      const fate = FATES[draw(FATES.length)] ?? 'lost'
      steps.push(fate)
      if (fate === 'refused') return request.answer({ code: 0, msg: '金额有误' })
      if (fate === 'late') setTimeout(() => take(text), draw(20) * SECOND)
      else if (fate !== 'lost') take(text)
      if (fate === 'answered') await request.answer({ code: 1 })
      else if (fate !== 'silent') await request.fail()
      return
    }
    if (isWeak && draw(2) === 0) {
      isAllRead = false
      return request.fail()
    }
    if (draw(12) === 0) return request.answer({ code: 0, msg: '系统繁忙' })
    // One odd entry, over which the app stumbles.
    if (draw(12) === 0) return request.answer({ code: 1, data: { list: [null] } })
    if (request.url.includes('/flow?')) {
      const page = held.slice(0, PAGE_SIZE)
      const list = page.map(({ flow, id, text }) => ({ run_flow_id: flow, skip_id: id, title: text }))
      return request.answer({ code: 1, data: { list, page_size: PAGE_SIZE } })
    }
    const found = held.find(({ id, isPurchase }) => isPurchase && id === (request.body as { id: string }).id)
    if (!found) return request.answer({ code: 0, msg: '数据不存在' })
    const data = { config: { table_field: definition() }, data: { main: { 事由: found.text, 金额: '5.00' } } }
    return request.answer({ code: 1, data })
  }

  /** The user looks at their list of records, as the dialogs tell them to. */
  async function readDialogs(): Promise<void> {
    for (const text of app.dialogs()) {
      const about = `FIRST_SEED=${seed}: ${steps.join(', ')}: ${text}`
      // A record from before the first step cannot be the one that was sent.
      if (isAllRead) expect(text, about).not.toContain('（旧')
      if (!text.includes('再提交')) await app.tap('确认')
      else await app.tap(held.some((record) => record.text === shown()) ? '不用了' : '再提交')
    }
  }

  async function restart(): Promise<void> {
    steps.push('restart')
    await app.restart()
  }

  async function save(): Promise<boolean> {
    let result: unknown = 'running'
    const isWeak = draw(2) === 0
    isAllRead = true
    saveForm(form, {
      is: 'new',
      fetchAlike,
      fetchSaved: async (id) =>
        (await apiRequest<Parameters<Form['load']>[0]>({ url: '/api/record', data: { id } })).data,
      send: ({ fields }, arrival) =>
        apiRequest({ url: '/api/save', isWrite: true, data: fields, ...arrival }),
    }).then(
      (saved) => (result = saved),
      () => (result = undefined),
    )
    let hasSent = false
    while (result === 'running') {
      await settle()
      for (const request of app.sent.splice(0)) {
        await answer(request, isWeak)
        hasSent ||= request.url.endsWith('/save')
      }
      await readDialogs()
      if (hasSent && draw(15) === 0) {
        await restart()
        break
      }
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    await readDialogs()
    await vi.advanceTimersByTimeAsync(20 * SECOND)
    return result !== 'running' && result !== undefined
  }

  async function serve(): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) await answer(request, false)
    await readDialogs()
  }

  /** The user leaves the form for a while, to choose a colleague or take a photo. */
  async function lookElsewhere(): Promise<void> {
    steps.push('look elsewhere')
    push('pages/elsewhere' as PagePath)
    await serve()
    pressBack('arrow')
    await serve()
  }

  return {
    async run(): Promise<void> {
      definePages({ 'pages/elsewhere': { settings: {}, component: () => null } })
      for (let step = 0; step < 14; step++) {
        await serve()
        isOffline = draw(5) === 0
        if (isOffline) steps.push('no network')
        if (draw(4) === 0) await lookElsewhere()
        const deed = draw(6)
        if (deed === 0 && held.length > 0) {
          // In the list beside the form, or by an administrator.
          steps.push('delete')
          const at = draw(Math.min(held.length, PAGE_SIZE))
          if (!held[at]?.text.startsWith('我')) held.splice(at, 1)
        } else if (deed === 1) {
          steps.push('PC')
          take(`机${++lastText}`, draw(2) === 0)
        } else if (deed === 2 && draw(4) === 0) await restart()
        else {
          if (shown() === '' || draw(4) === 0) {
            form.cells.value[0]?.enter(`我${++lastText}`)
            form.cells.value[1]?.enter('5')
          }
          const text = shown()
          steps.push(`save ${text}`)
          const isTold = await save()
          const about = `FIRST_SEED=${seed}: ${steps.join(', ')}`
          const texts = held.map((record) => record.text)
          expect(new Set(texts).size, about).toBe(texts.length)
          if (!isTold) continue
          expect(texts, about).toContain(text)
          relaunch('pages/index')
          await settle()
        }
      }
    },
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is told as saved is there, and once',
  async (seed) => (await startHistory(seed)).run(),
)
