// The screen follows the stack. The old pages stay drawn until the new one's file is there; then the hooks
// run in a fixed order: hide, unload, (drawing), show, and last the answers.
import { nextTick, ref, shallowRef } from 'vue'
import { inBackground } from './inBackground'
import { callSafely, type OpenPage } from './openPage'
import { loadedPage, loadPage } from './pageTable'

export const drawnPages = shallowRef<readonly OpenPage[]>([])
export const isFetchingPage = ref(false)

let wanted: readonly OpenPage[] = []
let closedPages: OpenPage[] = []
let drawing: Promise<void> | undefined
/** The page whose show hooks ran last and whose hide hooks have not run since. */
let shownPage: OpenPage | undefined
/** Counts the calls of `noteOutdated`. */
let outdatedCount = 0

/** The top page, and those that are seen through it. */
export function pagesInSight(pages: readonly OpenPage[]): readonly OpenPage[] {
  let lowest = pages.length - 1
  while (lowest > 0 && pages[lowest]?.settings.transparent) lowest--
  return pages.slice(lowest)
}

/** Gets a page's file. A page without it stays open and offers to try again. */
export async function loadView(page: OpenPage): Promise<void> {
  page.view.value = (await loadPage(page.path).catch(() => undefined)) ?? 'failed'
}

function hideShownPage(): void {
  const page = shownPage
  shownPage = undefined
  page?.hooks.hide.forEach((hook) => callSafely(hook))
}

function refreshOutdated(isTold: boolean): void {
  const page = shownPage
  if (!page || page.countAtRefresh === outdatedCount) return
  page.countAtRefresh = outdatedCount
  const refresh = () => [...page.hooks.outdated].forEach((hook) => callSafely(hook))
  // The user has just read about a failure. If the network is still down, a second dialog would tell nothing new.
  if (isTold) inBackground(refresh)
  else refresh()
}

/** What the pages show may no longer be true. Each page asks the server again as soon as nothing covers it. */
export function noteOutdated(): void {
  // By then, the dialog about the failure is open, so the page below waits until the user has closed it.
  setTimeout(() => {
    outdatedCount++
    refreshOutdated(false)
  })
}

export function showTopPage(): void {
  const page = drawnPages.value.at(-1)
  if (!page || page === shownPage || page.view.value === 'failed') return
  shownPage = page
  const reason = page.nextShowReason
  page.nextShowReason = 'app'
  for (const hook of [...page.hooks.show]) callSafely(() => hook(reason))
  page.countAtRefresh ??= outdatedCount
  refreshOutdated(reason === 'dialog')
}

function noteWhatCovers(pages: readonly OpenPage[]): void {
  const inSight = pagesInSight(pages)
  for (const page of pages.slice(0, -1)) {
    if (page.nextShowReason === 'first' || page.nextShowReason === 'page') continue
    page.nextShowReason = inSight.includes(page) ? 'dialog' : 'page'
  }
}

async function draw(pages: readonly OpenPage[]): Promise<void> {
  const closed = closedPages
  closedPages = []
  if (shownPage !== pages.at(-1)) hideShownPage()
  noteWhatCovers(pages)
  for (const page of closed) page.hooks.unload.forEach((hook) => callSafely(hook))
  drawnPages.value = pages
  await nextTick()
  showTopPage()
  for (const page of closed) page.answerOpener?.(page.answer)
}

export function drawWhenLoaded(pages: readonly OpenPage[], closed: OpenPage[]): void {
  wanted = pages
  closedPages.push(...closed)
  const inSight = pagesInSight(pages)
  for (const page of inSight) page.view.value ??= loadedPage(page.path)
  const missing = inSight.filter((page) => !page.view.value)
  isFetchingPage.value = missing.length > 0

  void Promise.all(missing.map(loadView))
    .then(() => drawing)
    .then(() => {
      if (wanted !== pages) return
      isFetchingPage.value = false
      drawing = draw(pages).catch(reportError)
    })
}

/** The app goes to the background or comes back. */
export function showOrHidePage(): void {
  if (document.hidden) hideShownPage()
  else showTopPage()
}
