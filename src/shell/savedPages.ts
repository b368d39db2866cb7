// Stores the open pages, with what was entered there, when the app may be about to end or when a session has ended.
// The same user gets them back.
import { watch } from 'vue'
import { DAY, debounce, SECOND, uuid } from '@/lib'
import { stack } from './stack'
import { SAVED_PAGES, storage, tryStorage } from './storage'
import { LEAVE_DELAY } from './toast'
import { finishTyping } from './typing'
import { describePages, listRunning, type OpenNow } from './unfinished'

declare module '.' {
  interface StorageTable {
    [ofUserAndTab: `${typeof SAVED_PAGES}${string}`]: SavedPages[]
  }
}

/** Whose pages they are, and in which company. */
export interface PagesOwner {
  /** Empty for somebody who has not signed in. */
  user: string
  company: { id: string; name: string }
}

export interface SavedPages extends OpenNow, Pick<PagesOwner, 'company'> {
  savedAt: number
}

/** Nobody comes back after that. Tabs that were closed for good would fill the storage in the end. */
const LONGEST_ABSENCE = 30 * DAY

/** The installed app and DingTalk have a single window, and start it without its history. */
const hasTabs = !('Capacitor' in window || navigator.userAgent.includes('DingTalk'))

/** A phone that ends the browser loses the tab's storage, and a reload during a Back loses the history's state. */
function findTab(): string {
  const { tab } = Object(history.state) as { tab?: string }
  return tab ?? tryStorage(() => sessionStorage.getItem('tab')) ?? uuid(8)
}

/** Tells this tab from the browser's others. */
export const TAB = hasTabs ? findTab() : 'app'
tryStorage(() => sessionStorage.setItem('tab', TAB))

let findOwner = (): PagesOwner | undefined => undefined
/** One for each caller that is about to reopen the saved pages. Until then, nothing may overwrite these. */
const holds = new Set<object>()

export const setPagesOwner = (ownerOf: typeof findOwner) => void (findOwner = ownerOf)

/** Keeps the saved pages from being overwritten. Gives the function that ends this. */
export function holdSavedPages(): () => void {
  const hold = {}
  holds.add(hold)
  return () => void holds.delete(hold)
}

const prefixOf = (user: string) => `${SAVED_PAGES}${user}/` as const
const keyOf = (user: string) => `${prefixOf(user)}${TAB}` as const

/** What this user had open in this tab when the app or the session ended: one entry for each company, the newest first. */
export const readSavedPages = (user: string): SavedPages[] => storage.get(keyOf(user)) ?? []

function write(user: string, all: SavedPages[]): void {
  if (all.length > 0) storage.set(keyOf(user), all)
  else storage.remove(keyOf(user))
}

/** Pages that were open without a company may be reopened in any company. */
export const mayReopenIn = ({ company }: SavedPages, id: string) => !company.id || company.id === id

/** The unfinished pages of the user's other companies, which wait until the user is back there. */
const readWaiting = ({ user, company }: PagesOwner) =>
  readSavedPages(user).filter((saved) => saved.isUnfinished && !mayReopenIn(saved, company.id))

export function savePages(owner = findOwner()): void {
  if (!owner || holds.size > 0 || stack.value.length === 0) return
  finishTyping()
  const saved = { ...describePages(), company: owner.company, savedAt: Date.now() }
  write(owner.user, [saved, ...readWaiting(owner)])
}

export const forgetPages = (owner: PagesOwner) => write(owner.user, readWaiting(owner))

/** Forgets what this user had open, in all tabs. */
export const forgetAllPages = (user: string) => storage.removeWhere((key) => key.startsWith(prefixOf(user)))

/** For an app that was opened anew: it begins at the start, unless something is unfinished. Other tabs keep what is theirs. */
export function forgetOldPages(): void {
  function isAwaited(key: string): boolean {
    const all = storage.get(key as typeof SAVED_PAGES) ?? []
    const isOwn = key.endsWith(`/${TAB}`)
    return all.some((saved) => (saved.isUnfinished || !isOwn) && saved.savedAt > Date.now() - LONGEST_ABSENCE)
  }
  storage.removeWhere((key) => key.startsWith(SAVED_PAGES) && !isAwaited(key))
}

/** A phone ends only hidden apps, so the pages are stored as soon as the app is hidden, and forgotten when it shows again. */
export function saveOrForget(): void {
  const owner = findOwner()
  if (document.hidden) savePages(owner)
  else if (owner && holds.size === 0) forgetPages(owner)
}

window.addEventListener('pagehide', () => savePages())
document.addEventListener('visibilitychange', saveOrForget)
// A save or an upload may end while the app is hidden, and is then not to come back as unsaved. Its page takes a second to close.
const updateLater = debounce(saveOrForget, LEAVE_DELAY + SECOND / 2)
watch(listRunning, () => document.hidden && updateLater())
