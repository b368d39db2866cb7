// What somebody had open is there again: after a reload, after a phone has ended the app, and once they have signed in
// again after a session that ended by itself.
import { watch } from 'vue'
import { commonApi, type CompanyRecord } from '@/server'
import { forgetPages, holdSavedPages, readSavedPages, relaunch } from '@/shell'
import { reopen, reopenAbove, settingsOf, type Address, type PagesOwner, type SavedPages } from '@/shell'
import { useCompanyStore } from './companies'
import { useMineStore } from './mine'
import { isSure, popup } from './popup'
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

/**
 * Gives the user's companies, if they have been taken out of this one. Whoever is about to be asked whether they go back
 * to it waits behind a mask: what they began meanwhile would come along.
 */
async function companiesWithout(id: string, loading: boolean): Promise<CompanyRecord[] | undefined> {
  const options = { loading, noErrTip: true }
  const answer = await commonApi.api_getCompanys(undefined, options).catch(() => undefined)
  const own = answer && (answer.data ?? [])
  return own?.some((company) => company.id === id) ? undefined : own
}

/** What was entered for one company must not be sent for another, and the user may have switched at a PC. */
async function isInCompany({ company, isUnfinished }: SavedPages, isOver: () => boolean): Promise<boolean> {
  const companies = useCompanyStore()
  const { id, name } = company
  if (!id || id === useMineStore().user_info.company.id) return true

  const others = await companiesWithout(id, isUnfinished)
  if (isOver()) return false
  if (others) {
    const loss = isUnfinished ? '，未提交的内容将不再保留' : ''
    popup.open({ title: '提示', content: `您已不是【${name}】的成员${loss}`, showCancel: false })
    await companies.followCompanyList(others)
    return false
  }

  const question = `您在【${name}】还有未提交的内容，是否切换到该企业继续填写？取消后将不再保留。`
  while (isUnfinished && !isOver() && (await isSure(question))) {
    try {
      await companies.switchCompany(id)
      return true
    } catch {
      await popup.whenFailuresRead()
    }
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
  const [session, mine] = [useSessionStore(), useMineStore()]
  const { runId, userId } = session
  const isOver = () => session.runId !== runId

  const release = holdSavedPages()
  try {
    reopen([main])
    if (!mine.isUserLoaded)
      await new Promise((resolve) => watch(() => mine.isUserLoaded || isOver(), resolve, { once: true }))
    const isWanted = !isOver() && (await isInCompany(saved, isOver))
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
