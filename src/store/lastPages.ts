// Opens again what the user had open: after a reload, and after a phone has ended the app. After a session that ended by
// itself, the pages open again once the same user has signed in.
import { watch } from 'vue'
import {
  forgetPages,
  mayReopenIn,
  openPaths,
  readSavedPages,
  relaunch,
  reopen,
  reopenAboveFirst,
  saveOrForget,
  settingsOf,
} from '@/shell'
import type { Address, PagesOwner, SavedPages } from '@/shell'
import { useCompanyStore } from './companies'
import { useMineStore } from './mine'
import { popup, tell } from './popup'
import { useSessionStore } from './session'

const findUser = () => useSessionStore().token && useSessionStore().userId

/** The user and the company of the open pages. Undefined while the saved pages wait for the user record. */
export function ownerOfPages(): PagesOwner | undefined {
  const { isUserLoaded, user_info } = useMineStore()
  if (!isUserLoaded && openPaths()[0] === 'pages/index') return undefined
  const { id, name } = user_info.company
  return { user: findUser(), company: { id, name } }
}

/** Opens pages without the main page, which would load the user record. Only pages that are for anybody need none. */
export async function reopenWithoutMainPage(first: Address, ...above: Address[]): Promise<void> {
  const needsUser = findUser() && !settingsOf(first.path)?.openByLink
  try {
    if (needsUser) await useMineStore().userInfoAjax({ loading: false, noErrTip: true })
    reopen([first, ...above])
  } catch {
    // The main page will say what is wrong and offer to try again. An ended session is on the login page already.
    if (useSessionStore().token) relaunch('pages/index')
  }
}

async function until(condition: () => boolean): Promise<void> {
  if (!condition()) await new Promise((resolve) => watch(condition, resolve, { once: true }))
}

/** Asks whether to go back to the company for which something was entered. The entries wait until the user is there again. */
async function offerReturn({ company }: SavedPages, isOver: () => boolean): Promise<void> {
  // On any other page, the user may have begun something for the current company.
  await until(() => isOver() || openPaths().at(-1) === 'pages/index')
  if (isOver()) return
  // After a switch at a PC, this question takes the place of the toast that names the new company.
  const { name } = useMineStore().user_info.company
  const here = name ? `当前企业为【${name}】。` : ''
  const content = `${here}您在【${company.name}】还有未提交的内容，是否切换到该企业继续填写？放弃后将不再保留。`
  const buttons = { confirmText: '继续填写', cancelText: '放弃' }
  // A tap beside the question leaves it for the next start, as Back does.
  const answer = await popup.ask({ title: '提示', content, ...buttons, maskClick: true })
  if (answer === 'cancel') forgetPages({ user: useSessionStore().userId, company })
  // Every switch to a company opens its saved pages again.
  if (answer === 'confirm') await useCompanyStore().switchCompany(company.id)
}

function tellOfUploads({ uploads }: SavedPages): void {
  const lines = ['以下文件未上传完成，请重新选择：', ...uploads]
  if (uploads.length > 0) tell(lines.join('\n'))
}

/** Opens the other pages only after the main page has loaded the user record. Earlier, they would send empty ids. */
async function reopenOnMainPage(main: Address): Promise<void> {
  const session = useSessionStore()
  const mine = useMineStore()
  const { restarts } = session
  const isOver = () => session.restarts !== restarts

  reopen([main])
  await until(() => isOver() || mine.isUserLoaded)
  // The saved pages wait for the next session.
  if (isOver()) return
  const all = readSavedPages(session.userId)
  const isOwn = (saved: SavedPages) => mayReopenIn(saved, mine.user_info.company.id)
  for (const saved of all.filter(isOwn)) {
    const above = saved.pages.filter(({ path }) => path !== 'pages/index')
    reopenAboveFirst(above)
    tellOfUploads(saved)
  }
  saveOrForget()
  for (const saved of all) if (saved.isUnfinished && !isOwn(saved)) await offerReturn(saved, isOver)
}

/** Opens again what this user had open. Gives false if that was nothing. */
export async function goOn(): Promise<boolean> {
  const user = findUser()
  const [saved] = readSavedPages(user)
  const [first, ...above] = saved?.pages.filter(({ path }) => settingsOf(path)) ?? []
  if (!saved || !first) return false
  if (first.path === 'pages/index') {
    // Not awaited, since it ends only after the main page has loaded the user record.
    void reopenOnMainPage(first)
    return true
  }
  await reopenWithoutMainPage(first, ...above)
  forgetPages({ user, company: saved.company })
  tellOfUploads(saved)
  return true
}
