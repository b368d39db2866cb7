// Random histories of a work on which two people report, one of them over a bad network. HISTORIES=20000 lets it run longer,
// and FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { deepCloneByJSON, SECOND } from '@/lib'
import type { ProgressReport, ReportFile } from '@/server'
import { relaunch } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { useWorkReport } from './useWorkReport'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const
const VALUES = ['sub_name', 'acreage', 'progress_rate'] as const
const DAY = '2026-05-20'

/** Each value and each photo has a number of its own. */
const photo = (id: string): ReportFile => ({ id, url: id, type: 'pic', title: id, logType: 'jpg' })
const inAnyOrder = (work: { images: ReportFile[] }) => ({ ...work, images: new Set(work.images) })

function playServer() {
  const work = {
    ...{ id: '1', area_id: '2', project_sn: 'XM', sub_name: '1', acreage: '2', progress_rate: '3' },
    ...{ plan_start_time: DAY, plan_finish_time: DAY, reporting_time: DAY, images: [photo('4')] },
  }
  let lastEntry = 0
  /** Since the page was opened. */
  const reachedParts: string[] = []

  function take({ use_other, ...next }: ProgressReport) {
    reachedParts.push(...use_other)
    Object.assign(work, next)
    return { detail_id: '1', record_id: String(++lastEntry) }
  }

  function answerTo({ url }: SentRequest): unknown {
    if (url.includes('/area_list')) return ['2', '3'].map((id) => ({ id, label: id }))
    if (url.includes('/area')) return { list: [{ ...work, acreage: `${work.acreage}.00` }] }
    return url.includes('/getStoreLog') ? { list: [{ record_id: String(lastEntry) }] } : []
  }
  return { work, reachedParts, take, answerTo }
}

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const server = playServer()
  const steps = [`FIRST_SEED=${seed}`]
  let lastNumber = 4
  let [opened, expected] = [deepCloneByJSON(server.work), deepCloneByJSON(server.work)]
  /** What the user has changed since the page was opened. Colleagues leave that alone. */
  const own = new Set<string>()
  let report!: ReturnType<typeof useWorkReport>
  const app = await startApp(() => (report = useWorkReport(opened)))

  /** Some value gets a new number, or photos come and go. */
  function change(isOwn: boolean): void {
    const { images } = isOwn ? report.draft : server.work
    const [name, number, old] = [VALUES[draw(5)], String(++lastNumber), images[draw(3)]?.id]
    if (!isOwn && own.has(name ?? old ?? '')) return
    const added = isOwn && old && draw(2) === 0 ? [] : [photo(number)]
    const renew = (files: ReportFile[]) => [...files.filter(({ id }) => id !== old), ...added]
    const partOf = (files: ReportFile[]) => (name ? { [name]: number } : { images: renew(files) })
    steps.push(`${isOwn ? 'own' : "colleague's"} ${name ?? `photo ${old ?? ''}`} ${number}`)
    Object.assign(expected, partOf(expected.images))
    if (!isOwn) return void server.take({ ...server.work, ...partOf(images), use_other: [] })
    own.add(name ?? number)
    if (name) report.form.cells.value.find(({ field }) => field.id === name)?.enter(number)
    else report.draft.images = renew(images)
  }

  const edit = () => change(true)
  const editElsewhere = () => change(false)

  async function serve(isLineWeak = false): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) {
      if (request.url.endsWith('/report_child')) await takeReport(request)
      else if (isLineWeak && request.method === 'GET' && draw(2) === 0) await request.fail()
      else await request.answer({ code: 1, data: server.answerTo(request) })
    }
    while (app.dialogs().length > 0) await app.tap('确认')
  }

  async function takeReport(request: SentRequest): Promise<void> {
    const fate = FATES[draw(FATES.length)] ?? 'lost'
    steps.push(fate)
    if (fate === 'refused') return request.answer({ code: 0, msg: '系统繁忙' })
    const take = () => server.take(request.body as ProgressReport)
    if (fate === 'late') setTimeout(take, draw(20) * SECOND)
    const data = fate === 'late' || fate === 'lost' ? undefined : take()
    if (fate === 'answered') return request.answer({ code: 1, data })
    if (data) editElsewhere()
    if (fate !== 'silent') await request.fail()
  }

  async function chooseParts(): Promise<void> {
    report.choice.isSync.value = true
    await serve()
    report.choice.toggleAll(true)
  }

  async function restart(): Promise<void> {
    steps.push('restart')
    await app.restart()
    await serve()
  }

  async function save(): Promise<void> {
    steps.push('save')
    const isLineWeak = draw(2) === 0
    let isTold: unknown
    const end = (saved?: unknown) => (isTold = saved !== undefined)
    report.save().then(end, () => end())
    while (isTold === undefined && draw(12) > 0) {
      await serve(isLineWeak)
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    if (isTold === undefined) await restart()
    // Whatever is late has arrived before somebody goes on.
    await vi.advanceTimersByTimeAsync(20 * SECOND)
    await serve()
    if (isTold || draw(8) === 0) await leave(isTold === true)
  }

  /** They come back to the work later. */
  async function leave(isTold: boolean): Promise<void> {
    steps.push('leave')
    const { isSync } = report.choice
    opened = deepCloneByJSON(server.work)
    relaunch('pages/index')
    for (let round = 0; round < 2; round++) await serve()
    const about = steps.join('\n')
    if (isTold) expect(inAnyOrder(server.work), about).toEqual(inAnyOrder(expected))
    if (isTold && isSync.value) expect(server.reachedParts, about).toContain('3')
    expected = deepCloneByJSON(server.work)
    own.clear()
    server.reachedParts.length = 0
  }

  const deeds = [edit, edit, edit, editElsewhere, editElsewhere, chooseParts, restart, save, save, save, save]
  for (let step = 0; step < 12; step++) await Promise.resolve(deeds[draw(deeds.length)]?.())
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: what is told as reported is there',
  playHistory,
)
