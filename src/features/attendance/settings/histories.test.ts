// Random histories of attendance groups that two managers edit, one of them over a bad line. HISTORIES=20000 lets it run
// longer, and FIRST_SEED=17 begins with the history that has failed.
import { expect, onTestFinished, test, vi } from 'vitest'
import { chosenIn, pickResult } from '@/engines/people/personPick'
import { SECOND } from '@/lib'
import type { GroupForm } from '@/server'
import { readSavedPages, relaunch, reopen, savePages, startSaving } from '@/shell'
import { useSessionStore } from '@/store'
import { drawFrom, settle, startApp, type SentRequest } from '@/testing'
import { shiftRow } from '../rules/shiftPoints'
import { DAYS } from '../rules/weekdays'
import * as group from './group'
import { useSettingEditor } from './useSettingEditor'

const HISTORIES = Number(import.meta.env.HISTORIES ?? 40)
const FIRST_SEED = Number(import.meta.env.FIRST_SEED ?? 1)
const FATES = ['answered', 'refused', 'lost', 'unanswered', 'unanswered', 'silent', 'late'] as const
const SHIFTS = ['早班', '晚班'].map((name) => ({ id: name, name, section: [] }))
const person = (id: string) => ({ id, user_id: id, username: `人${id}` })
const PEOPLE = [{ id: 'd', depart_name: '工程部', child: ['1', '2'].map(person) }, person('3')]

const choose = (people: readonly { user_id: string }[]) =>
  group.membersFrom(pickResult(PEOPLE, chosenIn(PEOPLE, people)))
const create = () => ({ ...group.newGroup(), monday: '早班' })

/** As the server answers. */
const infoOf = ({ user, ...form }: GroupForm) => ({
  ...form,
  id: '',
  group_user: choose(user.person).depart,
  shift_list: SHIFTS.filter(({ id }) => DAYS.some((day) => form[day] === id)),
})
const read = (form: GroupForm) => group.readGroup(structuredClone(infoOf(form)))

type Parts = Map<string, string | undefined>

/** What a group says. Each entry of its lists is a part of its own. */
function partsOf(draft: group.GroupDraft): Parts {
  const { user, location, ...form } = group.toForm(draft)
  const entries = [...user.person, ...location].map((one) => [group.keyInGroup({ ...one }), one] as const)
  const parts = [...Object.entries(form), ...entries]
  return new Map(parts.map(([key, part]) => [String(key), JSON.stringify(part)]))
}

async function playHistory(seed: number): Promise<void> {
  const draw = drawFrom(seed)
  const pick = <One>(entries: readonly One[]) => entries[draw(entries.length)]
  const steps: string[] = []
  let held: { id: string; form: GroupForm; isOwn: boolean }[] = []
  let lastNumber = 0
  /** The group that the user edits, and nothing while it is new. */
  let id: string | undefined
  let isClosed = false as boolean
  /** Since the user has opened it. */
  let before: Parts = new Map()
  let mine: Parts = new Map()
  let theirs: Parts = new Map()

  const begin = () =>
    useSettingEditor({ query: { id }, close: () => (isClosed = true) }, { ...group.groupCourse, create })
  let editor!: ReturnType<typeof begin>
  const app = await startApp(() => (editor = begin()))
  onTestFinished(() => startSaving(() => undefined))
  startSaving(() => ({ user: '1', company: { id: '', name: '' } }))

  /** Somebody changes something in their editor. */
  function edit(draft: group.GroupDraft, changes: Parts): void {
    const [number, old] = [++lastNumber, partsOf(draft)]
    const [card = group.newCard(), day = 'monday', place] = [
      pick(draft.cards),
      pick(DAYS),
      pick(draft.location),
    ]
    if (!draft.group_name || draw(8) === 0) draft.group_name = `组${number}`
    pick([
      () => (draft.skip_holidays = draft.skip_holidays ? 0 : 1),
      () => group.toggleDay(draft, day, card),
      () => group.chooseShift(draft, card, pick(SHIFTS.map(shiftRow)) ?? card),
      () => group.removeCard(draft, card),
      () => draft.cards.push(group.newCard()),
      () => draft.location.push({ title: '', address: '', longitude: number, latitude: 30, offset: 50 }),
      () => place && (place.offset = number),
      () => draft.location.pop(),
      () => (draft.user = choose(['1', '2', '3'].filter(() => draw(2) === 0).map(person))),
    ])?.()
    const now = partsOf(draft)
    for (const key of [...old.keys(), ...now.keys()])
      if (old.get(key) !== now.get(key)) changes.set(key, now.get(key))
  }

  function take({ id: stored, ...form }: GroupForm, isOwn = true): void {
    if (!stored) held.push({ id: `#${++lastNumber}`, form, isOwn })
    held = held.map((one) => (one.id === stored ? { ...one, form } : one))
  }

  /** The colleague changes a group, adds one or deletes one. */
  function changeByColleague(): void {
    const found = held[draw(held.length + 1)]
    steps.push(`colleague ${found?.id ?? ''}`)
    if (found && draw(12) === 0) return void (held = held.filter((one) => one !== found))
    const draft = found ? read(found.form) : create()
    edit(draft, found && found.id === id ? theirs : (new Map() as Parts))
    take({ ...group.toForm(draft), id: found?.id }, false)
  }

  async function answer(request: SentRequest, isLineWeak: boolean): Promise<void> {
    const { pathname, searchParams } = new URL(request.url)
    const found = held.find((one) => one.id === (searchParams.get('id') ?? id))
    if (pathname.endsWith('/store_group')) {
      const [form, fate] = [request.body as GroupForm, pick(FATES) ?? 'lost']
      steps.push(fate)
      if (fate === 'refused' || (id && !found)) return request.answer({ code: 0, msg: '' })
      if (fate === 'late') setTimeout(() => take(form), draw(20) * SECOND)
      else if (fate !== 'lost') take(form)
      if (fate === 'answered') await request.answer({ code: 1 })
      else if (fate !== 'silent') await request.fail()
    } else if (isLineWeak && draw(2) === 0) await request.fail()
    else if (searchParams.has('id'))
      await request.answer({ code: found ? 1 : 0, data: found && infoOf(found.form) })
    else {
      const rows = held.map((one) => ({ id: one.id, name: one.form.group_name }))
      await request.answer({ code: 1, data: { group: rows } })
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

  async function save(draft: group.GroupDraft): Promise<void> {
    const isLineWeak = draw(2) === 0
    let isRunning = true as boolean
    steps.push(`save ${draft.group_name}`)
    void editor.save(draft).then(() => (isRunning = false))
    while (isRunning && draw(40) > 0) {
      await serve(isLineWeak)
      await vi.advanceTimersByTimeAsync(SECOND)
    }
    if (isRunning || (!isClosed && draw(4) === 0)) {
      steps.push('restart')
      savePages()
      useSessionStore().beginAnew()
      reopen(readSavedPages('1')?.pages ?? [])
    }
    await serve()
    // Whatever is late has arrived before somebody goes on.
    await vi.advanceTimersByTimeAsync(20 * SECOND)
  }

  async function open(): Promise<void> {
    const found = held[draw(held.length + 1)]
    id = found?.id
    steps.push(`open ${id ?? 'new'}`)
    before = partsOf(found ? read(found.form) : create())
    mine = new Map()
    theirs = new Map()
    held = held.map((one) => ({ ...one, isOwn: false }))
    isClosed = false
    relaunch('pages/index')
    await settle()
  }

  /** Who alone has changed a part finds it as they have left it. */
  function expectSound(): void {
    const about = `FIRST_SEED=${seed}: ${steps.join(', ')}`
    const own = held.filter((one) => one.isOwn || one.id === id)
    expect(own.length, about).toBeLessThan(2)
    if (!isClosed || steps.at(-1) === '不用了') return
    const now = own[0] ? partsOf(read(own[0].form)) : new Map<string, string>()
    const expected = new Map([...before, ...theirs, ...mine])
    const wrong = [...expected.keys(), ...now.keys()].filter((key) => {
      // Who has put the first wording back looks like somebody who has never changed it.
      const isOpen = theirs.has(key) || (theirs.size > 0 && mine.get(key) === before.get(key))
      return now.get(key) !== expected.get(key) && !(mine.has(key) && isOpen)
    })
    expect(wrong, about).toEqual([])
  }

  await open()
  for (let step = 0; step < 16; step++) {
    while (!editor.load.data.value) {
      await serve()
      if (editor.load.state.value !== 'failed') continue
      await (id && !held.some((one) => one.id === id) ? open() : editor.load.reload())
    }
    const deed = draw(6)
    if (deed < 3) edit(editor.load.data.value, mine)
    else if (deed === 3) changeByColleague()
    else if (editor.load.data.value.group_name) {
      await save(editor.load.data.value)
      expectSound()
      if (isClosed) await open()
    }
  }
}

test.each(Array.from({ length: HISTORIES }, (_, index) => FIRST_SEED + index))(
  'history %i: nothing is stored twice, lost, or undone',
  playHistory,
)
