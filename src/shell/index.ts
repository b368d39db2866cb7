import type { ListedPath } from '@/pages'

/**
 * What each page gets and answers, unless that is nothing. Every feature adds its own pages:
 * `declare module '@/shell' { interface PageTable { 'pages/mine/opinionEdit': Page<{ id?: string }> } }`
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface PageTable {}
export type PagePath = keyof PageTable | ListedPath

/** The type of the value under each storage key. Features add their keys in the same way. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface StorageTable {}

export { showActionSheet } from './actionSheet'
export { decode, readAddress, type Address } from './address'
export { endDownloads } from './endDownloads'
export { holdFocus } from './focus'
export { followReturns } from './followReturns'
export { isClickInElement, isElementInViewport, getWindowSize, scrollerOf, watchNearness } from './measure'
export { IN_SIGHT } from './openPage'
export { isReload, startHistory } from './history'
export { CONNECTION_TEXT, NETWORK_TIMEOUT, PATIENCE, sendForm, sendHttp, type HttpResult } from './http'
export { inBackground, isInBackground } from './inBackground'
export { hideLoading, holdMask, keptMaskTitle, planMask, withoutMask } from './mask'
export { definePages, preloadPages, settingsOf, whenResting } from './pageTable'
export type { Page, PageDefinition, QueryOf, WindowSettings } from './pageTable'
export { default as PageStack } from './PageStack.vue'
export { default as ShellOverlays } from './ShellOverlays.vue'
export { forgetAllPages, forgetOldPages, forgetPages, mayReopenIn } from './savedPages'
export { readSavedPages, saveOrForget } from './savedPages'
export { savePages, setOwnerFinder, type PagesOwner, type SavedPages } from './savedPages'
export { keepFetching, whenWorthRetrying } from './retry'
export { keepPageOpen } from './runningSaves'
export { isFetchingPage, noteOutdated } from './screen'
export { APP_VERSION, appEnv, settings } from './settings'
export { openSocket, type Socket } from './socket'
export { closeSplash, showStartFailure } from './splash'
export { back, openForResult, pressBack, push, relaunch, replace } from './stack'
export { openAddress, openPaths, reopen, reopenAboveFirst } from './stack'
export { MESSAGE_CACHES, storage, tryStorage } from './storage'
export { hideToast, refuse, showToast } from './toast'
export { finishTyping, isComposing, picksWord, settleLetters } from './typing'
export { closeOnBack, onBackPress, onOutdated, onSuspend } from './usePage'
export { onAppReturn, onHide, onReturn, onShow, onUnload } from './usePage'
export { hasUnfinished, KEPT_TAB, noteUpload } from './unfinished'
export { useNow } from './useNow'
export { useLoadingSign, useOwnPage, usePage, useReopening } from './usePage'
