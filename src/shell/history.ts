// The browser's history follows the stack: one entry per page, above a floor on which a Back from the first page lands, so that
// the app hears of it. An entry holds only its depth, and the address only the top page's path, so no entry can bring back a page
// that was closed.
import { watch } from 'vue'
import { afterPaint, isObject, SECOND } from '@/lib'
import { readAddress } from './address'
import { settingsOf } from './pageTable'
import { openAddress, pressBack, stack } from './stack'
import { TAB } from './tab'

interface NavigationApi {
  currentEntry: { index: number } | null
  entries(): { key: string }[]
  traverseTo(key: string): { committed: Promise<unknown>; finished: Promise<unknown> }
}

const { navigation } = window as { navigation?: NavigationApi }

/** How long to wait for a move forward, which may never arrive. */
const FORWARD_TIMEOUT = SECOND

const stateAt = (depth: number) => ({ depth, tab: TAB })
const depthOf = (state: unknown) =>
  isObject(state) && typeof state.depth === 'number' ? state.depth : undefined

/** Whether every Back of the browser is a swipe. */
let isSwiped = false
/** For a Back that closes nothing. */
let leave = () => history.go(-depth - 1)
/** Where the browser stands; 0 is the floor. */
let depth = 0
/** The highest entry known to exist. */
let highest = 0
/** There was a touch since the last Back. Chromium's Back skips entries written without one, and so leaves the app. */
let isTouched = false
/** A move through the history that the app itself has begun. */
let ownMove: { target: number; timer?: ReturnType<typeof setTimeout> } | undefined

function endOwnMove(): void {
  clearTimeout(ownMove?.timer)
  ownMove = undefined
}

function moveTo(target: number): void {
  const giveUp = () => {
    endOwnMove()
    highest = depth
  }
  // A move back is awaited however late it arrives. Otherwise it would count as the user's own Back.
  ownMove = { target, timer: target > depth ? setTimeout(giveUp, FORWARD_TIMEOUT) : undefined }
  // An entry's key still leads to the right entry if the user presses Back at the same moment. A distance does not.
  const entry =
    navigation?.currentEntry && navigation.entries()[navigation.currentEntry.index + target - depth]
  if (!entry) return history.go(target - depth)
  const { committed, finished } = navigation.traverseTo(entry.key)
  void Promise.allSettled([committed, finished])
}

function updateHistory(): void {
  const top = stack.value.filter((page) => !page.settings.transparent).at(-1)
  if (!top || ownMove) return
  const address = `#/${top.path}`
  const wanted = stack.value.length
  if (depth > wanted) {
    moveTo(wanted)
  } else if (depth < wanted && isTouched) {
    for (let next = depth + 1; next <= wanted; next++) history.pushState(stateAt(next), '', address)
    // A browser ignores some of the new entries if it finds them too many.
    highest = depth = depthOf(history.state) ?? depth
  } else if (depth < Math.min(wanted, highest)) {
    moveTo(Math.min(wanted, highest))
  } else if (location.hash !== address || depthOf(history.state) !== depth) {
    history.replaceState(stateAt(depth), '', address)
  }
}

/** Somebody followed or typed a link while the app was running, and the browser added an entry for it. */
function takeLink(): void {
  const link = location.hash
  endOwnMove()
  highest = ++depth
  history.replaceState(stateAt(depth), '')
  if (settingsOf(readAddress(link).path)?.openByLink) openAddress(link)
  updateHistory()
}

function takeBack(): boolean {
  if (isSwiped && stack.value.at(-1)?.settings.backGesture === false) return true
  return pressBack('key')
}

function takeBrowserMove({ state }: PopStateEvent): void {
  const arrived = depthOf(state)
  if (arrived === undefined) return takeLink()
  const backSteps = (ownMove?.target ?? depth) - arrived
  const wasOwnMove = ownMove !== undefined
  endOwnMove()
  depth = arrived
  highest = Math.max(highest, depth)
  if (!wasOwnMove || backSteps !== 0) isTouched = false
  for (let step = 0; step < backSteps; step++) {
    if (!takeBack()) return leave()
  }
  updateHistory()
}

/**
 * False if the app was opened anew. When a reload overtakes a move through the history, Chromium loses the entry's state.
 * The address then still holds a path only, unlike a link that was reloaded before the app had started.
 */
export function isReload(): boolean {
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return depthOf(history.state) !== undefined || (load?.type === 'reload' && !location.hash.includes('?'))
}

/** Ties the history to the stack. */
export function startHistory(options: { isSwiped: boolean; leave?: () => void }): void {
  isSwiped = options.isSwiped
  leave = options.leave ?? leave
  // When a reload overtakes a new entry, Chromium may drop that and give its state to the entry below.
  const most = navigation?.currentEntry ? navigation.entries().length - 1 : Infinity
  highest = depth = Math.min(depthOf(history.state) ?? 0, most)
  history.scrollRestoration = 'manual'
  // Writing the history is slow enough to be felt, so the new page is painted first.
  watch(stack, () => afterPaint().then(updateHistory), { immediate: true })
  window.addEventListener('popstate', takeBrowserMove)

  function noteTouch(event: Event) {
    if (!event.isTrusted || isTouched) return
    isTouched = true
    updateHistory()
  }
  window.addEventListener('click', noteTouch, true)
  window.addEventListener('keydown', noteTouch, true)
}
