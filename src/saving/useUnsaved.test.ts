import { expect, onTestFinished, test, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { SECOND } from '@/lib'
import { mineApi, SEND_AGAIN, type FeedbackSave } from '@/server'
import { openPaths, pressBack, readSavedPages, reopen, savePages, setOwnerFinder } from '@/shell'
import { settle, startApp } from '@/testing'
import { useUnsaved } from './useUnsaved'

test('Back asks for what was entered since the draft was loaded or saved, and once for all parts of a page', async () => {
  const draft = ref<{ text: string }>()
  const other = ref('')
  let noteSaved!: () => void
  const app = await startApp(() => {
    noteSaved = useUnsaved(() => draft.value).noteSaved
    useUnsaved(() => other.value)
  })
  async function asks() {
    const isKept = pressBack('key')
    await settle()
    const isAsking = app.dialogs().length === 1
    // A second Back closes the dialog only.
    if (isAsking) pressBack('key')
    await settle()
    expect([isKept, app.dialogs()]).toEqual([isAsking, []])
    return isAsking
  }

  expect(await asks()).toBe(false)
  draft.value = { text: '服务器上的' }
  expect(await asks()).toBe(false)
  draft.value.text = '改过的'
  expect(await asks()).toBe(true)
  noteSaved()
  expect(await asks()).toBe(false)

  draft.value.text = '又改过的'
  other.value = '也打了字'
  pressBack('arrow')
  await settle()
  await app.tap('确认')
  expect([app.dialogs(), openPaths()]).toEqual([[], ['pages/login/index']])
})

test('before a save, a draft follows what others have changed since', async () => {
  const draft = reactive({ name: '甲', phone: '1', roles: ['1'] })
  let prepareSave!: ReturnType<typeof useUnsaved<typeof draft>>['prepareSave']
  await startApp(() => ({ prepareSave } = useUnsaved(() => draft)))

  draft.roles.push('2')
  expect(await prepareSave(() => Promise.resolve({ name: '乙', phone: '1', roles: ['1', '3'] }))).toBeTruthy()
  expect(draft).toEqual({ name: '乙', phone: '1', roles: ['1', '3', '2'] })
  // The save has failed, and is tried again.
  expect(await prepareSave(() => Promise.resolve({ name: '丙', phone: '1', roles: ['3'] }))).toBeTruthy()
  expect(draft).toEqual({ name: '丙', phone: '1', roles: ['3', '2'] })
})

test('a reload brings back what was entered, over what has been loaded since, but no secret', async () => {
  const stored = { name: '甲', phone: '1', code: '' }
  const [draft, note] = [ref(stored), ref({ text: '' })]
  await startApp(() => {
    // As each opening of the page loads them anew.
    draft.value = { ...stored }
    note.value = { text: '' }
    useUnsaved(() => draft.value, { secrets: ['code'] })
    useUnsaved(() => note.value, { name: 'note' })
  })
  Object.assign(draft.value, { phone: '2', code: '246810' })
  note.value.text = '备注'
  onTestFinished(() => setOwnerFinder(() => undefined))
  setOwnerFinder(() => ({ user: '1', company: { id: '', name: '' } }))
  savePages()
  expect(JSON.stringify(readSavedPages('1'))).not.toContain('246810')

  stored.name = '乙'
  reopen(readSavedPages('1')[0]?.pages ?? [])
  await settle()
  expect([draft.value, note.value]).toEqual([{ name: '乙', phone: '2', code: '' }, { text: '备注' }])
})

test('what was sent and taken back since stays so over a reload, though it has arrived', async () => {
  const loaded = { roles: ['1'] }
  const arrived = { roles: ['1', '2'] }
  let draft = reactive(loaded)
  let prepareSave!: ReturnType<typeof useUnsaved<typeof draft>>['prepareSave']
  const app = await startApp(() => {
    draft = reactive({ ...loaded })
    prepareSave = useUnsaved(() => draft).prepareSave
  })
  draft.roles = ['1', '2']
  await prepareSave(() => Promise.resolve(loaded))
  draft.roles = ['1']
  await app.restart()
  await prepareSave(() => Promise.resolve(arrived))
  expect(draft.roles).toEqual(['1'])
})

test('what was sent does not come back as unsaved, though the app was hidden before the answer came', async () => {
  const draft = reactive({ content: '' })
  let noteSaved!: () => void
  const app = await startApp(() => ({ noteSaved } = useUnsaved(() => draft)))
  onTestFinished(() => setOwnerFinder(() => undefined))
  setOwnerFinder(() => ({ user: '1', company: { id: '', name: '' } }))
  draft.content = '很好用'
  const saving = mineApi.api_feed_add(draft as FeedbackSave, SEND_AGAIN).then(noteSaved)
  await settle()
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(readSavedPages('1')).toMatchObject([{ isUnfinished: true }])
  await app.last().answer({ code: 1 })
  await saving
  await vi.advanceTimersByTimeAsync(2 * SECOND)
  expect(readSavedPages('1')).toMatchObject([{ isUnfinished: false }])
})

test('what a reload has kept is asked about while its page has not loaded', async () => {
  const draft = ref<{ text: string }>()
  const app = await startApp(() => void useUnsaved(() => draft.value))
  draft.value = { text: '' }
  draft.value.text = '打了很久'
  const restarting = app.restart()
  draft.value = undefined
  await restarting
  expect(pressBack('key')).toBe(true)
})
