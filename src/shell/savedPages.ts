// The open pages, with what was entered there. They are written down when the app may be about to end, or when a
// session has, and are there again for the same person.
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
    page.saves > 0 ||
    [...uploads].some((upload) => upload.page === page)
  const lastUnfinished = pages.map(isUnfinished).lastIndexOf(true)
  // So will whoever waits for an answer. What was entered is worth more than that, and the page below loads anew.
  const useless = pages.findIndex(({ answerOpener }, index) => answerOpener && index > lastUnfinished)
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

/** What this user had open when the app or the session ended, the newest first. There is one for each company. */
export const readSavedPages = (user: string): SavedPages[] =>
  [tabStorage, storage].flatMap((place) => place.get(`${SAVED_PAGES}${user}`) ?? [])

function write(user: string, all: SavedPages[]): void {
  const isLasting = ({ isUnfinished }: SavedPages) => isUnfinished && isEndedByPhone()
  for (const place of [tabStorage, storage]) {
    const saved = all.filter((pages) => isLasting(pages) === (place === storage))
    if (saved.length > 0) place.set(`${SAVED_PAGES}${user}`, saved)
    else place.remove(`${SAVED_PAGES}${user}`)
  }
}

/** What was open without a company may go on in any. */
export const isOpenIn = ({ company }: SavedPages, id: string) => !company.id || company.id === id

const readOthers = ({ user, company }: PagesOwner) =>
  readSavedPages(user).filter((saved) => !isOpenIn(saved, company.id))

export const forgetPages = (owner: PagesOwner) => write(owner.user, readOthers(owner))

export const forgetAllPages = (user: string) => write(user, [])

/** For when the app is in use again. A phone may still end one that is not. */
export function forgetOwnPages(): void {
  const owner = findOwner()
  if (owner && waiting === 0 && !document.hidden) forgetPages(owner)
}

export function savePages(owner = findOwner()): void {
  if (!owner || waiting > 0) return
  finishTyping()
  const saved: SavedPages = { ...describePages(), company: owner.company }
  write(owner.user, [saved, ...readOthers(owner).filter(({ isUnfinished }) => isUnfinished)])
}

/** The app was opened anew: what this tab had open is over, unlike what a phone has ended. */
export const forgetTab = () => tabStorage.removeWhere((key) => key.startsWith(SAVED_PAGES))
