// Which pages a start leads to: those from before a reload, the one that a link names, or the login or main page.
import { watch } from 'vue'
import { judgeSystemEnv } from '@/device'
import { readAddress, relaunch, reopen, reopenAbove, settingsOf, storage, takeSavedPages } from '@/shell'
import type { Address } from '@/shell'
import { loginSucFn, useMineStore, useSessionStore } from '@/store'

/** Pages are brought back only for the person who had them open. */
export function ownerOfPages(): string {
  return useSessionStore().token ? `user ${storage.get('user_info')?.id ?? ''}` : 'nobody'
}

function linkedPages(): Address[] {
  const { path, query } = readAddress(location.hash)
  const { openByLink, lookQuery } = settingsOf(path) ?? {}
  if (openByLink) return [{ path, query }]
  // "=look" marks a page that is opened for viewing only.
  if (!lookQuery || !useSessionStore().token || !location.hash.includes('=look')) return []
  return [{ path, query: Object.fromEntries(lookQuery.map((key) => [key, query[key]])) }]
}

/** The pages above wait for the main page to load the user record, or they would send empty ids. */
function reopenOnMainPage(main: Address, above: Address[]): void {
  const [session, mine] = [useSessionStore(), useMineStore()]
  const sessionId = session.id
  reopen([main])
  if (above.length === 0) return
  watch(
    () => mine.isUserLoaded,
    () => session.id === sessionId && reopenAbove('pages/index', above),
    { once: true },
  )
}

async function reopenWithoutMainPage(pages: Address[]): Promise<void> {
  try {
    await useMineStore().userInfoAjax({ loading: false, noErrTip: true })
    reopen(pages)
  } catch {
    // The main page will say what is wrong and offer to try again. An ended session is on the login page already.
    if (useSessionStore().token) relaunch('pages/index')
  }
}

/** A reload inside DingTalk has lost the entry address, and signs in again for the organisation of the last one. */
function openSignIn(): void {
  const corpId = judgeSystemEnv().isDingTalk && storage.get('DDCorpId')
  if (corpId) relaunch('pages/login/c-ponents/dingdingLogin', { corpId, appMethod: storage.get('appMethod') })
  else relaunch('pages/login/index')
}

export async function openFirstPages(): Promise<void> {
  const pages = (takeSavedPages(ownerOfPages()) ?? linkedPages()).filter(({ path }) => settingsOf(path))
  const [first, ...above] = pages

  if (first && (first.path === 'pages/login/index' || settingsOf(first.path)?.openByLink)) reopen(pages)
  else if (!useSessionStore().token) openSignIn()
  else if (!first) loginSucFn({ noLogin: true })
  else if (first.path === 'pages/index') reopenOnMainPage(first, above)
  else await reopenWithoutMainPage(pages)
}
