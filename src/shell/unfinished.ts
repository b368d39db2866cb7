// What would be lost if the app ended now: the open pages, what was entered there, and what is still being sent.
import { shallowReactive } from 'vue'
import type { Address } from './address'
import { callSafely, type OpenPage } from './openPage'
import { countSaves, isSaving } from './runningSaves'
import { pagesInSight } from './screen'
import { stack } from './stack'

export interface PagesNow {
  pages: Address[]
  /** There are unsaved entries, or a save or an upload is running. */
  isUnfinished: boolean
  /** The names of the files that are still being uploaded. */
  uploads: string[]
}

const uploads = shallowReactive(new Set<{ name: string; page?: OpenPage }>())

/** Notes an upload that starts on the page in sight. Gives the function to call when the upload has ended. */
export function noteUpload(name: string): () => void {
  const upload = { name, page: pagesInSight(stack.value)[0] }
  uploads.add(upload)
  return () => void uploads.delete(upload)
}

/** How many uploads and saves are running. */
export const countRunning = () => uploads.size + countSaves()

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

/** The open pages, as far as a reload can bring them back. */
export function describePages(): PagesNow {
  // Dialogs are not saved, nor pages that need their message, which a reload loses. All pages above are dropped, too.
  const end = stack.value.findIndex(({ settings }) => settings.transparent ?? settings.needsMessage)
  const pages = stack.value.slice(0, end < 0 ? undefined : end)
  // Asks the others, too: they may have to finish something for a page below, such as the rows of its form.
  const kept = stack.value.map(keptOn)
  const addresses = pages.map(({ path, query }, index): Address => ({ path, query, kept: kept[index] }))
  const isUnfinished = (page: OpenPage, index: number) =>
    holdsEntries(addresses[index]?.kept) ||
    isSaving(page) ||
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
