import { inject, onMounted, onScopeDispose, onUnmounted, onWatcherCleanup, watch, type Ref } from 'vue'
import type { PagePath } from '.'
import { inBackground } from './inBackground'
import { letToastBeRead, withoutMask } from './mask'
import { OWN_PAGE, type OpenPage, type PageHooks } from './openPage'
import type { AnswerOf, MessageOf, QueryOf } from './pageTable'
import { isSaving, mayLeaveUnasked } from './runningSaves'
import { closePage, push, stack, type Inputs } from './stack'
import { holdsEntries, keptOn } from './unfinished'

function injectPage(): OpenPage {
  const page = inject(OWN_PAGE, undefined)
  if (!page) throw new Error('This can only be used while a page, or a part of one, is set up')
  return page
}

/** For components that several pages share, and that do not know their page. */
export function useOwnPage() {
  const page = injectPage()
  return {
    path: page.path,
    settings: page.settings,
    isOpen: () => stack.value.includes(page),
    /** A reload has closed the page, and its parts have kept something. */
    isBroughtBack: () => page.kept !== undefined,
    isSaving: () => isSaving(page),
    untilToastIsRead: () => letToastBeRead(page),
    mayLeaveUnasked: () => mayLeaveUnasked(page),
    /** The element for layers that have to cover the whole page. */
    getFrame: () => page.frame,
    /** What a part has kept under this name over a reload. A second call gives nothing. */
    takeKept: (name: string): unknown => {
      if (!page.kept) return undefined
      const { [name]: value, ...rest } = page.kept
      page.kept = rest
      return value
    },
    /** The same value for the page and all its parts, made when the first of them asks for it. */
    share: <T>(key: symbol, make: () => T): T => {
      if (!page.shared.has(key)) page.shared.set(key, make())
      return page.shared.get(key) as T
    },
  }
}

/** For a component that shows that it loads. Meanwhile, the mask has no spinner unless something is being saved. */
export function useLoadingSign(): void {
  const { loadingParts } = injectPage()
  onMounted(() => loadingParts.value++)
  onUnmounted(() => loadingParts.value--)
}

/** The page's input and its own moves, which do nothing once the user has left it. */
export function usePage<Path extends PagePath>(path: Path) {
  const page = injectPage()
  if (page.path !== path) throw new Error(`${page.path} took itself for ${path}`)
  const isOpen = () => stack.value.includes(page)

  /** Closes this page, even under a dialog, and hands the answer to its opener. */
  function close(answer?: AnswerOf<Path>): void {
    if (isOpen()) page.answer = answer
    closePage(page)
  }

  return {
    query: page.query as QueryOf<Path>,
    isOpen,
    /** Absent when the page was opened by a link or brought back by a reload. */
    message: page.message as MessageOf<Path> | undefined,

    push: <Next extends PagePath>(next: Next, ...inputs: Inputs<Next>): void => {
      if (isOpen()) push(next, ...inputs)
    },

    close,

    /** For a save after which the page closes, or begins anew. */
    untilToastIsRead: () => letToastBeRead(page),

    /** Closes the page once there was time to read the toast. A save awaits this, so that a second tap sends nothing. */
    closeSoon: (answer?: AnswerOf<Path>): Promise<void> => {
      // If the user presses Back before that, the opener still gets the answer, and the user is asked nothing.
      page.answer = answer
      page.hooks.backPress.clear()
      return letToastBeRead(page).then(() => close(answer))
    },

    /** Closes this page and `count - 1` below it. */
    back: (count = 1): void => closePage(page, count),
  }
}

function defineHook<Name extends keyof PageHooks>(name: Name) {
  return (hook: PageHooks[Name]): void => {
    const hooks = injectPage().hooks[name]
    hooks.add(hook)
    onScopeDispose(() => hooks.delete(hook))
  }
}

/** The page is on top: for the first time, or again after a page, a dialog or another app. */
export const onShow = defineHook('show')
/**
 * The user comes back from another app or a locked phone, and colleagues may have changed what the page shows. There may be no
 * network yet, and the user does not wait for the answer. So a failure is not shown.
 */
export const onAppReturn = (refresh: () => unknown) =>
  onShow((reason) => reason === 'app' && inBackground(refresh))
/** The same, and the user comes back from a page above this one, where they may have changed what this one shows. */
export function onReturn(refresh: () => unknown): void {
  onShow((reason) => reason === 'page' && withoutMask(refresh))
  onAppReturn(refresh)
}
export const onHide = defineHook('hide')
export const onUnload = defineHook('unload')
const addOutdatedHook = defineHook('outdated')
/**
 * The page is on top, and what it shows may no longer be true: a save has failed, or the user has left a page while its save
 * was running. Every `ListView` asks the server again by itself. `refresh` must not lose what the user is typing.
 */
export const onOutdated = (refresh: () => unknown) => addOutdatedHook(() => withoutMask(refresh))
/** Return true to keep the page open. The hook that was added last is asked first. */
export const onBackPress = defineHook('backPress')
/** The app keeps what the hook gives. After a reload, `takeKept` returns it to the reopened page. */
export const onSuspend = defineHook('suspend')

interface Reopening<Inputs> {
  inputs: Inputs
  kept: OpenPage['kept']
}

/**
 * For opening a page that needs live data of this one, and so is not reopened by a reload. Open it with the function that
 * this gives. If it held entries when a reload closed it, `open` is called again with the same inputs, as soon as
 * `isReady` holds for this page. The inputs must be plain data.
 */
export function useReopening<Inputs extends unknown[]>(
  name: string,
  open: (...inputs: Inputs) => Promise<unknown>,
  isReady = () => true,
) {
  const page = injectPage()
  const { takeKept } = useOwnPage()
  let opened: { inputs: Inputs; above?: OpenPage } | undefined
  let waiting = takeKept(name) as Reopening<Inputs> | undefined

  async function run(...inputs: Inputs): Promise<void> {
    const closing = open(...inputs)
    opened = { inputs, above: stack.value.at(-1) }
    await closing
    opened = undefined
  }

  function reopen(): void {
    if (!waiting || !isReady() || stack.value.at(-1) !== page) return
    const { inputs, kept } = waiting
    waiting = undefined
    void run(...inputs)
    if (opened?.above) opened.above.kept = kept
  }

  onSuspend(() => {
    const kept = opened?.above && keptOn(opened.above)
    const lost = waiting ?? (opened && holdsEntries(kept) && { inputs: opened.inputs, kept })
    return lost ? { [name]: lost } : undefined
  })
  onMounted(reopen)
  watch(isReady, reopen, { flush: 'post' })
  // A dialog over this page may have kept `reopen` from working.
  onShow(reopen)
  return run
}

/** While `isShown` holds, Back turns it off and leaves the page open. Escape does the same. */
export function closeOnBack(isShown: Ref<boolean>): void {
  const page = injectPage()
  const hooks = page.hooks.backPress
  function hide() {
    isShown.value = false
    return true
  }
  watch(
    isShown,
    (shown) => {
      if (!shown) return
      hooks.add(hide)
      page.layers++
      onWatcherCleanup(() => {
        hooks.delete(hide)
        page.layers--
      })
    },
    { immediate: true, flush: 'sync' },
  )
}
