// Which pages a start leads to: those from before a reload, the one that a link names, or the login or main page.
import { judgeSystemEnv } from '@/device'
import { forgetOldPages, isReload, readAddress, relaunch, settingsOf, storage } from '@/shell'
import type { Address } from '@/shell'
import { goOn, loginSucFn, reopenWithoutMainPage, useSessionStore } from '@/store'

function linkedPage(): Address | undefined {
  const { path, query } = readAddress(location.hash)
  const { openByLink, lookQuery } = settingsOf(path) ?? {}
  if (openByLink) return { path, query }
  // "=look" marks a page that is opened for viewing only.
  if (!lookQuery || !useSessionStore().token || !location.hash.includes('=look')) return undefined
  return { path, query: Object.fromEntries(lookQuery.map((key) => [key, query[key]])) }
}

/** After a reload inside DingTalk, the entry address is lost. So the user signs in again for the last organisation. */
function openSignIn(): void {
  const corpId = judgeSystemEnv().isDingTalk && storage.get('DDCorpId')
  if (corpId) relaunch('pages/login/c-ponents/dingdingLogin', { corpId, appMethod: storage.get('appMethod') })
  else relaunch('pages/login/index')
}

export async function openFirstPages(): Promise<void> {
  if (!isReload()) forgetOldPages()
  // By the time of a reload, the address names one page alone.
  const linked = isReload() ? undefined : linkedPage()
  if (linked) await reopenWithoutMainPage(linked)
  else if (useSessionStore().token) await loginSucFn({ noLogin: true })
  else if (!(await goOn())) openSignIn()
}
