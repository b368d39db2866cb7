import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, reactive } from 'vue'
import { DAY, SECOND } from '@/lib'
import { useUnsaved } from '@/saving'
import {
  definePages,
  forgetOldPages,
  openPaths,
  pressBack,
  push,
  readSavedPages,
  savePages,
  setOwnerFinder,
  storage,
} from '@/shell'
import { settle, startApp } from '@/testing'
import { finishSignIn, goOn, logOut, ownerOfPages, useMineStore, useSessionStore } from '.'

const COMPANIES = ['甲', '乙', '丙'].map((name, index) => ({ id: String(index + 1), name }))

/** Somebody who has written something in each of their companies, between which they have switched at a PC. */
async function writeEverywhere() {
  const draft = reactive({ text: '' })
  const page = defineComponent(() => {
    draft.text = ''
    useUnsaved(() => draft)
    return () => null
  })
  const app = await startApp()
  definePages({ 'pages/mine/opinionEdit': { settings: {}, component: page } })
  onTestFinished(() => setOwnerFinder(() => undefined))
  setOwnerFinder(ownerOfPages)
  await finishSignIn({ token: 'T', expires: DAY, user_info: { id: '7' } }, { opensMainPage: false })
  const mine = useMineStore()

  let current = COMPANIES[0]
  async function answerAll(): Promise<void> {
    await settle()
    const requests = app.sent.splice(0)
    for (const request of requests) {
      const { cid } = (request.body ?? {}) as { cid?: string }
      if (cid) current = COMPANIES.find(({ id }) => id === cid)
      await request.answer({ code: 1, data: { user: { id: '7' }, company: current } })
    }
    if (requests.length > 0) await answerAll()
  }
  async function comeBack(): Promise<void> {
    void mine.userInfoAjax()
    await answerAll()
  }

  for (const company of COMPANIES) {
    current = company
    await comeBack()
    // Back leaves the questions about the drafts for other companies unanswered, until the next start.
    while (app.dialogs().length > 0) {
      pressBack('key')
      await settle()
    }
    push('pages/mine/opinionEdit')
    await settle()
    draft.text = `给${company.name}`
  }

  async function reload(): Promise<void> {
    savePages()
    mine.forgetUser()
    useSessionStore().restarts++
    await goOn()
    await comeBack()
  }

  /** Closes the open draft. Gives its text, and the name of the current company. */
  async function leaveDraft() {
    const { text } = draft
    // As after a save.
    draft.text = ''
    pressBack('key')
    await answerAll()
    return [text, mine.user_info.company.name]
  }

  return { app, answerAll, reload, leaveDraft }
}

test('what was typed in each company is there after a reload, and only there', async () => {
  const { app, answerAll, reload, leaveDraft } = await writeEverywhere()
  await reload()
  expect(await leaveDraft()).toEqual(['给丙', '丙'])
  for (const name of ['乙', '甲']) {
    expect(app.dialogs()).toEqual([expect.stringContaining(`您在【${name}】还有未提交的内容`)])
    await app.tap('继续填写')
    await answerAll()
    expect(await leaveDraft()).toEqual([`给${name}`, name])
  }
  expect([app.dialogs(), openPaths(), readSavedPages('7')]).toEqual([[], ['pages/index'], []])
})

test('only what the user gives up is gone', async () => {
  const { app, answerAll, reload, leaveDraft } = await writeEverywhere()
  await reload()
  await leaveDraft()
  await app.tap('放弃')
  await answerAll()
  const question = [expect.stringContaining('您在【甲】还有未提交的内容')]
  expect(app.dialogs()).toEqual(question)
  await reload()
  expect(app.dialogs()).toEqual(question)
  await app.tap('放弃')
  await reload()
  expect([app.dialogs(), openPaths()]).toEqual([[], ['pages/index']])
})

test('a new start forgets the pages to which nobody has come back for two months', async () => {
  const { reload } = await writeEverywhere()
  await reload()
  savePages()
  vi.setSystemTime(Date.now() + 59 * DAY)
  forgetOldPages()
  expect(readSavedPages('7')).toHaveLength(3)
  vi.setSystemTime(Date.now() + DAY)
  forgetOldPages()
  expect(readSavedPages('7')).toEqual([])
})

test('what was typed stays when the session ends in another tab', async () => {
  await writeEverywhere()
  storage.remove('token')
  window.dispatchEvent(new Event('storage'))
  expect([openPaths(), readSavedPages('7').length]).toEqual([['pages/login/index'], 3])
})

test('who signs out leaves nothing behind, though the answer is lost and the server refuses the next try', async () => {
  const { app } = await writeEverywhere()
  void logOut().catch(() => undefined)
  await app.last().fail()
  savePages()
  expect(readSavedPages('7')).toHaveLength(3)
  void logOut()
  await app.last().answer({ code: 2001 })
  await vi.advanceTimersByTimeAsync(SECOND)
  const { hasExpired } = useSessionStore()
  expect([openPaths(), readSavedPages('7'), hasExpired]).toEqual([['pages/login/index'], [], false])
})

test('a full storage keeps nobody from their company, nor from what was typed there', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const { app, answerAll, reload, leaveDraft } = await writeEverywhere()
  await reload()
  expect(await leaveDraft()).toEqual(['给丙', '丙'])
  await app.tap('继续填写')
  await answerAll()
  expect(await leaveDraft()).toEqual(['给乙', '乙'])
  useSessionStore().signOut()
  expect(readSavedPages('7')).toEqual([])
})
