// Stores the open pages, with what was entered there, when the app may be about to end or when a session has ended.
// The same user gets them back.
import { shallowReactive } from 'vue'
import { isObject, uuid } from '@/lib'
import type { Address } from './address'
import { callSafely, type OpenPage } from './openPage'
import { pagesInSight } from './screen'
import { stack } from './stack'
import { SAVED_PAGES, storage, tabStorage } from './storage'
import { finishTyping } from './typing'

declare module '.' {
  interface StorageTable {
    [ofUser: `${typeof SAVED_PAGES}${string}`]: SavedPages[]
  }
}

/** Whose pages they are, and in which company. */
export interface PagesOwner {
  /** Empty for somebody who has not signed in. */
  user: string
  company: { id: string; name: string }
}

export interface SavedPages extends Pick<PagesOwner, 'company'> {
  pages: Address[]
  /** There were unsaved entries, or a save or an upload was running. */
  isUnfinished: boolean
  /** The names of the files that were still being uploaded. */
  uploads: string[]
  /** The browser tab where they were open. */
  tab?: unknown
}

/** Tells this tab from the browser's others. The history still has it where the tab's storage is lost. */
export const TAB: unknown = (isObject(history.state) && history.state.tab) || uuid(8)

/** The newest are kept. Older ones are mostly of tabs that were closed for good. */
const MOST_OF_OTHER_TABS = 10

const uploads = shallowReactive(new Set<{ name: string; page?: OpenPage }>())
let findOwner = (): PagesOwner | undefined => undefined
/** How many callers are about to reopen the saved pages. Until they have, nothing may overwrite these. */
let waiting = 0

export const startSaving = (ownerOf: typeof findOwner) => void (findOwner = ownerOf)

/** Keeps the saved pages from being overwritten. Gives the function that ends this. */
export function holdSavedPages(): () => void {
  waiting++
  return () => {
    waiting--
  }
}

/** Notes an upload that starts on the page in sight. Gives the function to call when the upload has ended. */
export function noteUpload(name: string): () => void {
  const upload = { name, page: pagesInSight(stack.value)[0] }
  uploads.add(upload)
  return () => void uploads.delete(upload)
}

/** For a watcher: gives a new list whenever a save or an upload begins or ends, and whenever a page opens or closes. */
export const listRunning = (): unknown[] => [...uploads, ...stack.value.map(({ saves }) => saves.value)]

/** The name under which a page keeps its chosen tab. The tab comes back too, but does not count as an entry. */
export const KEPT_TAB = 'tab'

/** What the parts of a page keep now, and what they kept before a reload. Undefined if they kept nothing. */
export function keptOn({ kept, hooks }: OpenPage): Address['kept'] {
  const drafts = [...hooks.suspend].flatMap((hook) => Object.entries(callSafely(hook) ?? {}))
  const all = { ...kept, ...Object.fromEntries(drafts) }
  return Object.keys(all).length > 0 ? all : undefined
}

export const holdsEntries = (kept: Address['kept'] = {}) =>
  Object.keys(kept).some((name) => name !== KEPT_TAB)

function describePages(): Omit<SavedPages, 'company'> {
  // Dialogs are not saved, nor pages that need their message, which a reload loses. All pages above are dropped, too.
  const end = stack.value.findIndex(({ settings }) => settings.transparent ?? settings.needsMessage)
  const pages = stack.value.slice(0, end < 0 ? undefined : end)
  const addresses = pages.map((page): Address => ({ path: page.path, query: page.query, kept: keptOn(page) }))
  const isUnfinished = (page: OpenPage, index: number) =>
    holdsEntries(addresses[index]?.kept) ||
    page.saves.value > 0 ||
    [...uploads].some((upload) => upload.page === page)
  const lastUnfinished = pages.map(isUnfinished).lastIndexOf(true)
  // After a reload, nobody waits for a page's answer. Such a page is dropped unless it, or a page above, is unfinished.
  const useless = pages.findIndex(({ answerOpener }, index) => answerOpener && index > lastUnfinished)
  return {
    pages: addresses.slice(0, useless < 0 ? undefined : useless),
    isUnfinished: lastUnfinished >= 0,
    uploads: [...uploads].map(({ name }) => name),
  }
}

/** An open page has unsaved entries, or a save or an upload is running. */
export const hasUnfinished = () => describePages().isUnfinished

/** The installed app and DingTalk have a single window. */
const hasTabs = () => !('Capacitor' in window || navigator.userAgent.includes('DingTalk'))

/**
 * The pages that outlive the tab's storage, which is lost when a phone ends the app, often while the camera is open. A phone may
 * end a whole browser, and then opens its tab again with all its pages.
 */
const lastingOf = (all: SavedPages[]) => (hasTabs() ? all : all.filter(({ isUnfinished }) => isUnfinished))

const isOwn = ({ tab }: SavedPages) => !hasTabs() || tab === TAB

/** What this user had open when the app or the session ended: one entry for each company, the newest first. */
export function readSavedPages(user: string): SavedPages[] {
  const key = `${SAVED_PAGES}${user}` as const
  // What another tab has written may still be open there.
  return tabStorage.get(key) ?? storage.get(key)?.filter(isOwn) ?? []
}

function write(user: string, all: SavedPages[]): void {
  const key = `${SAVED_PAGES}${user}` as const
  const ofOtherTabs = storage.get(key)?.filter((saved) => !isOwn(saved)) ?? []
  const lasting = [...lastingOf(all), ...ofOtherTabs.slice(0, MOST_OF_OTHER_TABS)]
  for (const [place, saved] of [[tabStorage, all] as const, [storage, lasting] as const]) {
    if (saved.length > 0) place.set(key, saved)
    else place.remove(key)
  }
}

/** Pages that were open without a company may be reopened in any company. */
export const isOpenIn = ({ company }: SavedPages, id: string) => !company.id || company.id === id

const readOthers = ({ user, company }: PagesOwner) =>
  readSavedPages(user).filter((saved) => !isOpenIn(saved, company.id))

export const forgetPages = (owner: PagesOwner) => write(owner.user, readOthers(owner))

/** Forgets all that these users had open. What another tab keeps for itself, only that tab can forget. */
export function forgetPagesOf(isMeant: (user: string) => boolean): void {
  const isDue = (key: string) => key.startsWith(SAVED_PAGES) && isMeant(key.slice(SAVED_PAGES.length))
  for (const place of [tabStorage, storage]) place.removeWhere(isDue)
}

/** Call this when the app is in use again. While it is hidden, the phone may still end it, so nothing is forgotten. */
export function forgetOwnPages(): void {
  const owner = findOwner()
  if (owner && waiting === 0 && !document.hidden) forgetPages(owner)
}

export function savePages(owner = findOwner()): void {
  if (!owner || waiting > 0) return
  finishTyping()
  const saved: SavedPages = { ...describePages(), company: owner.company, tab: TAB }
  write(owner.user, [saved, ...readOthers(owner).filter(({ isUnfinished }) => isUnfinished)])
}

/** For an app that was opened anew: drops what this tab had open, but not what was open when a phone ended the app. */
export const forgetTab = () => tabStorage.removeWhere((key) => key.startsWith(SAVED_PAGES))
