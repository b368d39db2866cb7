// Random histories of settings that two managers edit, one of them over a bad network. HISTORIES=20000 lets it run longer, and
// FIRST_SEED=17 begins with the history that has failed.
import { expect, test, vi } from 'vitest'
import { deepCloneByJSON, SECOND } from '@/lib'
import { apiRequest } from '@/server'
import { relaunch } from '@/shell'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { useSettingEditor } from './useSettingEditor'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const

/** Its values are so few that somebody often takes a change back. */
interface Setting {
  group_name: string
  days: number
  limit: number
  people: { id: string }[]
}

interface Held {
  id: string
  setting: Setting
  /** The user has begun it since they opened the page. */
  isOwn: boolean
}

type Parts = Record<string, unknown>

/** Each person is a part of their own. */
const partsOf = ({ people, ...rest }: Setting): Parts => ({
  ...rest,
  ...Object.fromEntries(people.map(({ id }) => [id, true])),
})

const blank = (): Setting => ({ group_name: '', days: 0, limit: 0, people: [] })

/** Its editor holds more than is sent. */
const readSetting = (setting: Setting) => ({ ...deepCloneByJSON(setting), unfolded: 0 })

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const pick = <One>(entries: readonly One[]) => entries[draw(entries.length)]
  const steps: string[] = []
  const held: Held[] = []
  let lastId = 0
  let id: string | undefined
  let isClosed = false as boolean
  /** Since the user has opened the page: how it was then, and what each of them has changed. */
  let since: Record<'before' | 'mine' | 'theirs', Parts> = { before: {}, mine: {}, theirs: {} }

  // After a restart, the editor from before it may still end its save, and has no page to close.
  const begin = () => {
    const own = useSettingEditor(
      { query: { id }, close: () => (isClosed ||= own === editor) },
      {
        kind: 'group',
        create: () => readSetting(blank()),
        fetchDraft: async (wanted) =>
          readSetting((await apiRequest<Setting>({ url: '/one', data: { id: wanted } })).data),
        toForm: ({ unfolded: _, ...setting }) => setting,
        store: (data, arrival) => apiRequest({ url: '/store', isWrite: true, data, ...arrival }),
        remove: () => Promise.resolve(),
      },
    )
    return own
  }
  let editor!: ReturnType<typeof begin>
  const app = await startApp(() => (editor = begin()))

  /** Gives the parts that somebody changes. */
  function edit(setting: Setting): Parts {
    const old = partsOf(setting)
    const person = `人${draw(2)}`
    if (!setting.group_name || draw(9) === 0) setting.group_name = `组${++lastId}`
    pick([
      () => (setting.days = draw(2)),
      () => (setting.limit = draw(2)),
      () => {
        const others = setting.people.filter((one) => one.id !== person)
        setting.people = others.length < setting.people.length ? others : [...others, { id: person }]
      },
    ])?.()
    const now = partsOf(setting)
    const changed = Object.keys({ ...old, ...now }).filter((key) => old[key] !== now[key])
    return Object.fromEntries(changed.map((key) => [key, now[key]]))
  }

  function changeByColleague(): void {
    const found = held[draw(held.length + 1)]
    steps.push(`colleague ${found?.id ?? 'new'}`)
    const setting = deepCloneByJSON(found?.setting ?? blank())
    const changes = edit(setting)
    // The colleague may already see the new one, while its author does not know that it has arrived.
    if (found && (id ? found.id === id : found.isOwn)) Object.assign(since.theirs, changes)
    if (found) found.setting = setting
    else held.push({ id: `#${++lastId}`, setting, isOwn: false })
  }

  function take({ id: stored, ...setting }: Setting & { id?: string }): void {
    const found = held.find((one) => one.id === stored)
    if (found) found.setting = setting
    else held.push({ id: `#${++lastId}`, setting, isOwn: true })
  }

  async function answer(request: SentRequest, isLineWeak: boolean): Promise<void> {
    if (request.url.endsWith('/store')) {
      const [setting, fate] = [request.body as Setting, pick(FATES)]
      steps.push(fate ?? '')
      if (fate === 'refused') return request.answer({ code: 0, msg: '' })
      if (fate === 'late') setTimeout(() => take(setting), draw(20) * SECOND)
      else if (fate !== 'lost') take(setting)
      if (fate === 'answered') await request.answer({ code: 1 })
      else if (fate !== 'silent') await request.fail()
    } else if (isLineWeak && draw(2) === 0) await request.fail()
    else if (request.url.endsWith('/one')) {
      const { id: wanted } = request.body as { id: string }
      await request.answer({ code: 1, data: held.find((one) => one.id === wanted)?.setting })
    } else {
      const group = held.map((one) => ({ id: one.id, name: one.setting.group_name }))
      await request.answer({ code: 1, data: { group } })
    }
  }

  async function serve(isLineWeak = false): Promise<void> {
    await settle()
    for (const request of app.sent.splice(0)) await answer(request, isLineWeak)
    for (const text of app.dialogs()) {
      // They look at the list, as they are told to.
      const button = !text.includes('再提交') ? '确认' : held.some(({ isOwn }) => isOwn) ? '不用了' : '再提交'
      steps.push(button)
      await app.tap(button)
    }
  }

  async function save(draft: ReturnType<typeof readSetting>): Promise<void> {
    const isLineWeak = draw(2) === 0
    let isRunning = true as boolean
    steps.push('save')
    void editor.save(draft).then(() => (isRunning = false))
    while (isRunning && draw(40) > 0) {
      await serve(isLineWeak)
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    if (isRunning || (!isClosed && draw(4) === 0)) {
      steps.push('restart')
      await app.restart()
    }
    await serve()
    // Whatever is late has arrived before somebody goes on.
    await vi.advanceTimersByTimeAsync(20 * SECOND)
  }

  async function open(): Promise<void> {
    const found = held[draw(held.length + 1)]
    id = found?.id
    steps.push(`open ${id ?? 'new'}`)
    since = { before: partsOf(found?.setting ?? blank()), mine: {}, theirs: {} }
    for (const one of held) one.isOwn = false
    isClosed = false
    relaunch('pages/index')
    await settle()
  }

  /** What only one of them has changed is as they have left it. */
  function expectSound(): void {
    const about = `FIRST_SEED=${seed}: ${steps.join(', ')}`
    const own = held.filter((one) => one.isOwn || one.id === id)
    expect(own.length, about).toBeLessThan(2)
    if (!isClosed || steps.at(-1) === '不用了') return
    const { before, mine, theirs } = since
    const [now, expected] = [partsOf(own[0]?.setting ?? blank()), { ...before, ...theirs, ...mine }]
    const isTakenBack = (key: string) => mine[key] === before[key] && Object.keys(theirs).length > 0
    // If the user has set a value back to `before`, and a colleague has changed something, the user's change may be lost.
    const isWrong = (key: string) =>
      now[key] !== expected[key] && !(key in mine && (key in theirs || isTakenBack(key)))
    expect(Object.keys({ ...now, ...expected }).filter(isWrong), about).toEqual([])
  }

  await open()
  for (let step = 0; step < 16; step++) {
    while (!editor.load.data.value) await serve()
    const draft = editor.load.data.value
    const deed = draw(6)
    if (deed < 3) {
      Object.assign(since.mine, edit(draft))
      draft.unfolded = draw(2)
    } else if (deed === 3) changeByColleague()
    else if (draft.group_name) {
      await save(draft)
      expectSound()
      if (isClosed) await open()
    }
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: nothing is stored twice, lost, or undone',
  playHistory,
)
