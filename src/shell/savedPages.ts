// Stores the open pages, with what was entered there, when the app may be about to end or when a session has ended.
// The same user gets them back (`store/lastPages.ts`).
import { watch } from 'vue'
import { DAY, debounce, SECOND } from '@/lib'
import { stack } from './stack'
import { SAVED_PAGES, storage } from './storage'
import { TAB } from './tab'
import { LEAVE_DELAY } from './toast'
import { finishTyping } from './typing'
import { countRunning, describePages, type PagesNow } from './unfinished'

type SavedKey = `${typeof SAVED_PAGES}${string}`

declare module '.' {
  interface StorageTable {
    [ofUserAndTab: SavedKey]: SavedPages[]
  }
}

/** Whose pages they are, and in which company. */
export interface PagesOwner {
  /** Empty for somebody who has not signed in. */
  user: string
  company: { id: string; name: string }
}

export interface SavedPages extends PagesNow, Pick<PagesOwner, 'company'> {
  savedAt: number
}

/** A site may rest for six weeks over the Spring Festival. Tabs that were closed for good would fill the storage in the end. */
const LONGEST_ABSENCE = 60 * DAY

/** Gives undefined while the saved pages wait to be opened again, so that nothing is saved over them. */
let findOwner = (): PagesOwner | undefined => undefined
export const setOwnerFinder = (finder: typeof findOwner) => void (findOwner = finder)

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
  if (!owner || stack.value.length === 0) return
  finishTyping()
  const saved = { ...describePages(), company: owner.company, savedAt: Date.now() }
  write(owner.user, [saved, ...readWaiting(owner)])
}

/** Forgets what this user had open in this company. What is unfinished in their other companies stays. */
export const forgetPages = (owner: PagesOwner) => write(owner.user, readWaiting(owner))

/** Forgets what this user had open, in all tabs. */
export const forgetAllPages = (user: string) => storage.removeWhere((key) => key.startsWith(prefixOf(user)))

/** For an app that was opened anew. Of what any tab has stored, only unfinished pages are still wanted, and not for ever. */
export function forgetOldPages(): void {
  const isWanted = ({ isUnfinished, savedAt }: SavedPages) =>
    isUnfinished && savedAt > Date.now() - LONGEST_ABSENCE
  const isSavedKey = (key: string): key is SavedKey => key.startsWith(SAVED_PAGES)
  storage.removeWhere((key) => isSavedKey(key) && !storage.get(key)?.some(isWanted))
}

/** An app is hidden before a phone ends it, and before a reload. So the pages are stored then, and forgotten when it shows again. */
export function saveOrForget(): void {
  const owner = findOwner()
  if (document.hidden) savePages(owner)
  else if (owner) forgetPages(owner)
}

document.addEventListener('visibilitychange', saveOrForget)
// What a hidden app has sent must not come back as unsaved. A second and a half later, the page has taken in the answer or closed.
const updateLater = debounce(saveOrForget, LEAVE_DELAY + SECOND / 2)
watch([stack, countRunning], () => document.hidden && updateLater())
