// Lets the app hear of the user's Back. Which pages are open, the stack alone knows (stack.ts): the browser's history only holds
// spare entries. A tap writes them, each Back uses one up, and the app then closes one thing.
import { watch } from 'vue'
import { afterPaint, isObject } from '@/lib'
import { readAddress } from './address'
import { settingsOf } from './pageTable'
import { openAddress, pressBack, stack } from './stack'
import { TAB } from './tab'

/**
 * How many Backs the app will hear of before the browser leaves it. Each entry of the history holds its own number. It also holds
 * the browser tab's name, for `tab.ts`: a phone that ends the browser keeps nothing else of a tab.
 */
let backsLeft = 0

const readBacksLeft = (state: unknown) =>
  isObject(state) && typeof state.backsLeft === 'number' ? state.backsLeft : undefined

/** False if the app was opened anew. */
export const isReload = () => readBacksLeft(history.state) !== undefined

/**
 * The address names the top page. But where a link has led to the first one, it stays as it is: a chat app's menu copies it, passes
 * it on and opens it in a browser.
 */
function writeAddress(): void {
  const top = stack.value.filter((page) => !page.settings.transparent).at(-1)
  const isLink = stack.value[0]?.settings.openByLink
  if (top) history.replaceState({ backsLeft, tab: TAB }, '', isLink ? undefined : `#/${top.path}`)
}

/**
 * Runs at each tap. There is then an entry for each page, and one for the next page that opens. Chromium lets a tap write
 * entries only until the next Back. If they were written later, the next Back would skip them all, and leave the app.
 */
async function addEntries(): Promise<void> {
  const before = backsLeft
  // Writing is slow enough to be felt, so what the tap has opened is painted first.
  await afterPaint()
  if (backsLeft !== before) return
  while (backsLeft <= stack.value.length) history.pushState({ backsLeft: ++backsLeft, tab: TAB }, '')
}

/** Somebody followed or typed a link while the app was running, and the browser added an entry for it. */
function takeLink(): void {
  backsLeft++
  const link = location.hash
  if (settingsOf(readAddress(link).path)?.openByLink) openAddress(link)
  writeAddress()
}

/** `isSwiped` says that each Back is a swipe, which some pages refuse. `leave` replaces the usual way out of the app. */
export function startHistory({ isSwiped, leave }: { isSwiped: boolean; leave?: () => void }): void {
  function takeBack(): boolean {
    const isRefused = isSwiped && stack.value.at(-1)?.settings.backGesture === false
    return isRefused || pressBack('key')
  }

  /**
   * Goes to the lowest entry. That counts as one more Back, which calls this again, and then the app is left. If nothing lies below
   * the app, the user now stands on the lowest entry, and the next Back is the browser's own.
   */
  const leaveApp = leave ?? (() => history.go(backsLeft > 0 ? -backsLeft : -1))

  function takeBrowserMove({ state }: PopStateEvent): void {
    const left = readBacksLeft(state)
    if (left === undefined) return takeLink()
    // A Back that comes while a tap writes its entry passes over that entry, and is still one Back. A move forward closes nothing.
    const isBack = left < backsLeft
    backsLeft = left
    if (isBack && !takeBack()) return leaveApp()
    // No entry can be added before the next tap, but the last one can be used again.
    if (backsLeft === 0) history.forward()
  }

  backsLeft = readBacksLeft(history.state) ?? 0
  history.scrollRestoration = 'manual'
  window.addEventListener('click', () => void addEntries(), true)
  watch(stack, () => afterPaint().then(writeAddress), { immediate: true })
  window.addEventListener('popstate', takeBrowserMove)
}
