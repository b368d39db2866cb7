// Random histories of invoices of the projects' pool that two people book, one of them over a bad network. HISTORIES=20000 lets
// it run longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { SECOND } from '@/lib'
import type { Classification } from '@/server'
import { definePages, relaunch } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import ClassifyPop from './ClassifyPop.vue'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const
const PROJECTS = ['东桥', '西桥']
const CONTRACTS = ['甲合同', '乙合同']

type Booking = Pick<Classification, 'classify_type' | 'project_sn' | 'ht_sn'>

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const steps = [`FIRST_SEED=${seed}`]
  const about = () => steps.join('\n')
  const pool = Array.from({ length: 6 }, (_, index) => ({ id: `p${index}`, bookings: [] as Booking[] }))
  let isLineWeak = false
  const app = await startApp()
  let ids: string[] = []
  let successes = 0
  const component = () => h(ClassifyPop, { show: true, ids, onClassified: () => successes++ })
  definePages({ 'pages/custom/invoicePool/project': { settings: {}, component } })

  function book({ ids, classify_type, project_sn, ht_sn }: Pick<Classification, 'ids'> & Booking) {
    const chosen = pool.filter(({ id }) => ids.includes(id))
    if (chosen.some(({ bookings }) => bookings.length > 0)) return { code: 0, msg: '发票已归集' }
    for (const { bookings } of chosen) bookings.push({ classify_type, project_sn, ht_sn })
    return { code: 1 }
  }

  async function answer(request: SentRequest): Promise<void> {
    const { pathname, searchParams } = new URL(request.url)
    const body = request.body as Classification & { back_sign: string }
    if (pathname.endsWith('/pool_classify')) {
      const fate = FATES[draw(FATES.length)] ?? 'lost'
      steps.push(fate)
      if (fate === 'refused') return request.answer({ code: 0, msg: '系统繁忙' })
      if (fate === 'late') setTimeout(() => book(body), draw(20) * SECOND)
      const envelope = fate === 'late' || fate === 'lost' ? undefined : book(body)
      if (fate === 'answered' && envelope) await request.answer(envelope)
      else if (fate !== 'silent') await request.fail()
      return
    }
    if (isLineWeak && draw(3) === 0) return request.fail()
    const id = searchParams.get('id')?.replace('i', 'p')
    const booking = pool.find((one) => one.id === id)?.bookings[0]
    const open = pool
      .filter(({ bookings }) => bookings.length === 0)
      .map((one) => ({ id: one.id, seller: `卖方${one.id}`, ticket_url: '', classify_type: '' }))
    const projects = PROJECTS.map((name) => ({ xiangmumingcheng: name, project_sn: name }))
    const contracts = CONTRACTS.map((name) => ({ hetongmingcheng: name, hetongbianhao: name }))
    const data = pathname.endsWith('/pool_group')
      ? { list: open, total: open.length, last_page: 1 }
      : pathname.endsWith('/pool_detail')
        ? { id, classify_type: booking?.classify_type ?? '', classify_id: id?.replace('p', 'i') }
        : pathname.endsWith('/detail')
          ? { project_sn: booking?.project_sn, caigouhetongid: booking?.ht_sn }
          : { content: body.back_sign === 'project_data' ? projects : contracts }
    await request.answer({ code: 1, data })
  }

  async function serve(): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) await answer(request)
    for (const text of app.dialogs()) {
      steps.push(text)
      // Whatever is late has arrived before somebody goes on.
      await vi.advanceTimersByTimeAsync(20 * SECOND)
      await app.tap('确认')
    }
  }

  async function wait(): Promise<void> {
    do {
      await serve()
      await vi.advanceTimersByTimeAsync(SECOND)
    } while (document.body.querySelector('.mask') || app.dialogs().length > 0)
  }

  const find = (text: string) =>
    [...document.body.querySelectorAll('button')].reverse().find((node) => node.textContent.includes(text))
  async function tap(text: string): Promise<boolean> {
    const button = find(text)
    vi.advanceTimersByTime(1)
    button?.click()
    await wait()
    return button !== undefined
  }

  for (let round = 0; round < 3; round++) {
    relaunch('pages/index')
    ids = pool.filter(({ bookings }) => bookings.length === 0 && draw(2) === 0).map(({ id }) => id)
    if (ids.length === 0) continue
    const before = successes
    relaunch('pages/custom/invoicePool/project', { ca_id: '1' })
    const [project, contract] = [PROJECTS[draw(2)] ?? '', draw(2) ? CONTRACTS[draw(2)] : undefined]
    steps.push(`book ${ids.join()} ${project} ${contract}`)
    isLineWeak = draw(2) === 0
    for (let tries = 0; tries < 12 && successes === before; tries++) {
      await wait()
      if (draw(12) === 0) {
        steps.push('colleague')
        book({
          ids: [ids[0] ?? ''],
          classify_type: contract ? 'cl' : 'qt',
          project_sn: project,
          ht_sn: contract ?? '',
        })
      }
      if (!(await tap('重试')) && !(await tap(project)) && !(contract && (await tap(contract))))
        await tap(contract ? '材料发票' : '其他发票')
    }
    isLineWeak = false
    const expected = { classify_type: contract ? 'cl' : 'qt', project_sn: project, ht_sn: contract ?? '' }
    for (const { id, bookings } of pool) {
      expect(bookings.length, about()).toBeLessThan(2)
      if (successes > before && ids.includes(id)) expect(bookings, about()).toEqual([expected])
    }
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is told as booked is, once, and as chosen',
  playHistory,
)
