// The open pages, with what was entered there. They are written down when the app may be about to end, or when a
// session has, and are there again for the same person.
import { parseJson } from '@/lib'
import type { Address } from './address'
import { callSafely, type OpenPage } from './openPage'
import { pagesInSight } from './screen'
import { stack } from './stack'
import { SAVED_PAGES, tryStorage } from './storage'
import { finishTyping } from './typing'

/** Whose pages they are, and in which company. */
export interface PagesOwner {
  /** Empty for somebody who has not signed in. */
  user: string
  company: { id: string; name: string }
}

export interface SavedPages extends Pick<PagesOwner, 'company'> {
  pages: Address[]
  /** Something had been entered, or was on its way. */
  isUnfinished: boolean
  /** The names of the files that were on their way. */
  uploads: string[]
}

const uploads = new Set<{ name: string; page?: OpenPage }>()
let findOwner = (): PagesOwner | undefined => undefined
/** How many are about to open again what was saved. Until then nothing takes its place. */
let waiting = 0

export const startSaving = (ownerOf: typeof findOwner) => void (findOwner = ownerOf)

/** Gives the function that ends this. */
export function holdSavedPages(): () => void {
  waiting++
  return () => {
    waiting--
  }
}

/** For a file that sets out from the page in sight. Gives the function to be called when it has arrived or failed. */
export function noteUpload(name: string): () => void {
  const upload = { name, page: pagesInSight(stack.value)[0] }
  uploads.add(upload)
  return () => void uploads.delete(upload)
}

/** Under this name a page keeps its tab, which comes back with it, but is nothing that anybody has entered. */
export const KEPT_TAB = 'tab'

/** What the parts of a page keep, or had kept before a reload. Nothing if that is nothing. */
export function keptOn({ kept, hooks }: OpenPage): Address['kept'] {
  const drafts = [...hooks.suspend].flatMap((hook) => Object.entries(callSafely(hook) ?? {}))
  const all = { ...kept, ...Object.fromEntries(drafts) }
  return Object.keys(all).length > 0 ? all : undefined
}

export const holdsEntries = (kept: Address['kept'] = {}) =>
  Object.keys(kept).some((name) => name !== KEPT_TAB)

function describePages(): Omit<SavedPages, 'company'> {
  // Messages will be gone, so a page that needs one is dropped with those above.
  const end = stack.value.findIndex(({ settings }) => settings.transparent ?? settings.needsMessage)
  const pages = stack.value.slice(0, end < 0 ? undefined : end)
  const addresses = pages.map((page): Address => ({ path: page.path, query: page.query, kept: keptOn(page) }))
  const isUnfinished = (page: OpenPage, index: number) =>
    holdsEntries(addresses[index]?.kept) ||
    page.writes > 0 ||
    [...uploads].some((upload) => upload.page === page)
  const lastUnfinished = pages.map(isUnfinished).lastIndexOf(true)
  // So will whoever waits for an answer. What was entered is worth more than that, and the page below loads anew.
  const useless = pages.findIndex(({ settle }, index) => settle && index > lastUnfinished)
  return {
    pages: addresses.slice(0, useless < 0 ? undefined : useless),
    isUnfinished: lastUnfinished >= 0,
    uploads: [...uploads].map(({ name }) => name),
  }
}

/** Something has been entered on an open page, or is on its way. */
export const hasUnfinished = () => describePages().isUnfinished

/** A phone ends these in the background, often while its camera is open, and the tab's own storage with them. */
const isEndedByPhone = () => 'Capacitor' in window || navigator.userAgent.includes('DingTalk')

export function forgetPages(user: string): void {
  for (const name of ['sessionStorage', 'localStorage'] as const)
    tryStorage(() => window[name].removeItem(SAVED_PAGES + user))
}

/** The app is in use again. */
export function forgetOwnPages(): void {
  const owner = findOwner()
  if (owner && waiting === 0) forgetPages(owner.user)
}

export function savePages(owner = findOwner()): void {
  if (!owner || waiting > 0) return
  finishTyping()
  const saved: SavedPages = { ...describePages(), company: owner.company }
  forgetPages(owner.user)
  tryStorage(() => {
    const storage = isEndedByPhone() && saved.isUnfinished ? localStorage : sessionStorage
    storage.setItem(SAVED_PAGES + owner.user, JSON.stringify(saved))
  })
}

/** What this user had open when the app or the session ended. */
export function readSavedPages(user: string): SavedPages | undefined {
  const read = (name: 'sessionStorage' | 'localStorage') =>
    parseJson(tryStorage(() => window[name].getItem(SAVED_PAGES + user)) ?? '') as SavedPages | undefined
  return read('sessionStorage') ?? read('localStorage')
}

/** The app was opened anew: what this tab had open is over, unlike what a phone has ended. */
export function forgetTab(): void {
  tryStorage(() => {
    for (const key of Object.keys(sessionStorage))
      if (key.startsWith(SAVED_PAGES)) sessionStorage.removeItem(key)
  })
}
