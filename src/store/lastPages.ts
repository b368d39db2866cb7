// What somebody had open is there again: after a reload, after a phone has ended the app, and once they have signed in
// again after a session that ended by itself.
import { watch } from 'vue'
import { commonApi, type CompanyRecord } from '@/server'
import { forgetPages, holdSavedPages, isShown, readSavedPages, relaunch } from '@/shell'
import { reopen, reopenAbove, settingsOf, type Address, type PagesOwner, type SavedPages } from '@/shell'
import { useCompanyStore } from './companies'
import { useMineStore } from './mine'
import { popup } from './popup'
import { useSessionStore } from './session'

/** Nobody, where the server has not said who has signed in. */
export function ownerOfPages(): PagesOwner | undefined {
  const { token, userId } = useSessionStore()
  const { id, name } = useMineStore().user_info.company
  return token && !userId ? undefined : { user: token && userId, company: { id, name } }
}

/** Opens pages that need the user record, for somebody who does not come from the main page. */
export async function reopenWithoutMainPage(pages: Address[]): Promise<void> {
  try {
    await useMineStore().userInfoAjax({ loading: false, noErrTip: true })
    reopen(pages)
  } catch {
    // The main page will say what is wrong and offer to try again. An ended session is on the login page already.
    if (useSessionStore().token) relaunch('pages/index')
  }
}

async function until(condition: () => boolean): Promise<void> {
  if (!condition()) await new Promise((resolve) => watch(condition, resolve, { once: true }))
}

/** Gives the user's companies, if they have been taken out of this one. */
async function companiesWithout(id: string): Promise<CompanyRecord[] | undefined> {
  const options = { loading: false, noErrTip: true }
  const answer = await commonApi.api_getCompanys(undefined, options).catch(() => undefined)
  const own = answer && (answer.data ?? [])
  return own?.some((company) => company.id === id) ? undefined : own
}

/** What was entered for one company must not be sent for another, and the user may have switched at a PC. */
async function returnToCompany(
  { company, isUnfinished }: SavedPages,
  isOver: () => boolean,
): Promise<boolean> {
  const companies = useCompanyStore()
  const mine = useMineStore()
  const { id, name } = company
  const isThere = () => !id || id === mine.user_info.company.id
  if (isThere()) return true

  const others = await companiesWithout(id)
  if (isOver()) return false
  if (others) {
    const loss = isUnfinished ? '，未提交的内容将不再保留' : ''
    popup.open({ title: '提示', content: `您已不是【${name}】的成员${loss}`, showCancel: false })
    await companies.switchIfNotIn(others)
    return false
  }

  const question = `您在【${name}】还有未提交的内容，是否切换到该企业继续填写？取消后将不再保留。`
  while (isUnfinished) {
    // Over another page, what the user has begun there would come along.
    await until(() => isOver() || isShown('pages/index'))
    if (isOver() || isThere()) return !isOver()
    const answer = await popup.ask({ title: '提示', content: question })
    if (answer === 'cancel') break
    if (answer) await companies.switchCompany(id).catch(() => undefined)
    // Back is no answer, and a failure is read first.
    if (!isThere()) await until(() => isOver() || !isShown('pages/index'))
  }
  if (!isOver()) await companies.finishSwitch()
  return false
}

function tellOfUploads({ uploads }: SavedPages): void {
  const lines = ['以下文件未上传完成，请重新选择：', ...uploads]
  if (uploads.length > 0) popup.open({ title: '提示', content: lines.join('\n'), showCancel: false })
}

/** The main page loads the user record. Pages that are opened before would send empty ids. */
async function reopenOnMainPage([main, ...above]: [Address, ...Address[]], saved: SavedPages): Promise<void> {
  const session = useSessionStore()
  const mine = useMineStore()
  const { id, userId } = session
  const isOver = () => session.id !== id

  const release = holdSavedPages()
  try {
    reopen([main])
    await until(() => isOver() || mine.isUserLoaded)
    const isWanted = !isOver() && (await returnToCompany(saved, isOver))
    // They wait for the next session.
    if (isOver()) return
    forgetPages(userId)
    if (!isWanted) return
    reopenAbove('pages/index', above)
    tellOfUploads(saved)
  } finally {
    release()
  }
}

/** Gives back what this user had open. False if that was nothing. */
export async function goOn(): Promise<boolean> {
  const { user } = ownerOfPages() ?? {}
  const saved = user === undefined ? undefined : readSavedPages(user)
  const [first, ...above] = saved?.pages.filter(({ path }) => settingsOf(path)) ?? []
  if (user === undefined || !saved || !first) return false
  if (first.path === 'pages/index') {
    // The start goes on meanwhile.
    void reopenOnMainPage([first, ...above], saved)
    return true
  }
  if (user && !settingsOf(first.path)?.openByLink) await reopenWithoutMainPage([first, ...above])
  else reopen([first, ...above])
  forgetPages(user)
  tellOfUploads(saved)
  return true
}
