import './styles/tokens.css'
import './styles/reset.css'
import { createPinia } from 'pinia'
import { createApp, watch } from 'vue'
import { connectDevice, device, judgeSystemEnv, systemInfo } from '@/device'
import { connectEmbedded } from '@/engines/applications/builtInDetails'
import { fetchCharts } from '@/engines/charts/takeTurn'
import { fetchInterpreter } from '@/engines/forms/script/startInterpreter'
import { openPush } from '@/engines/messages'
import { sendFirstRequests } from '@/features/home/firstRequests'
import { TAB_WIDGETS } from '@/features/home/tabWidgets'
import { awaitFirstStartConsent } from '@/features/sign-in/firstStartConsent'
import { whenIdle } from '@/lib'
import { connectServer, isHandledFailure, reportUnhandled } from '@/server'
import {
  definePages,
  isFetchingPage,
  keepFetching,
  openPaths,
  preloadPages,
  pressBack,
  relaunch,
  settingsOf,
  showStartFailure,
  startHistory,
  setOwnerFinder,
  whenResting,
} from '@/shell'
import { kwUpdate, ownerOfPages, serverPorts, useSessionStore } from '@/store'
import App from './App.vue'
import { openFirstPages } from './firstPage'
import { fetchEmbedded, pageDefinitions } from './pageFiles'

const UPDATE_CHECK_DELAY = 1000

const fetchWorkbench = () => import('@/features/workbench/pages/workbench/index.vue')

function mountApp(): void {
  const app = createApp(App).use(createPinia())
  // A failure that a request layer has already shown is not reported again.
  app.config.errorHandler = reportUnhandled
  window.addEventListener('unhandledrejection', (event) => {
    if (isHandledFailure(event.reason)) event.preventDefault()
  })
  app.provide(TAB_WIDGETS, {
    PROJECT: () => import('@/features/projects/pages/object/index.vue'),
    WORKBENCH: fetchWorkbench,
    MINE: () => import('@/features/mine/pages/mine/index.vue'),
    DINGDINGHOMEPAGE: () => import('@/features/dingtalk/DingDingHomePage.vue'),
  })
  app.mount('#app')
}

/** For a Back that closes nothing. Inside DingTalk, it leads to the main page first. */
function leave(): void {
  const canGoHome = judgeSystemEnv().isDingTalk && useSessionStore().token
  if (canGoHome && openPaths()[0] !== 'pages/index') relaunch('pages/index', { index: 0 })
  else void device.quitApp()
}

async function listenToDevice(): Promise<void> {
  const clearBadge = () => document.hidden || void device.setBadgeNumber(0)
  clearBadge()
  document.addEventListener('visibilitychange', clearBadge)

  await device.onBackKey(() => {
    if (!pressBack('key')) leave()
  })
}

/**
 * Visitors who follow a link may never sign in, and pay for every file. Until they sign in, only `leadsTo` is fetched. Inside
 * DingTalk the app signs in by itself, while its introduction leaves time for all files.
 */
async function preloadForVisitors(): Promise<void> {
  const session = useSessionStore()
  const { openByLink, leadsTo = [] } = settingsOf(openPaths()[0] ?? '') ?? {}
  if (!openByLink || session.token) return
  await preloadPages(leadsTo)
  if (judgeSystemEnv().isDingTalk) return
  await new Promise((resolve) => watch(() => session.token, resolve, { once: true }))
}

/**
 * A browser that brings back its last tabs takes their pages out of its cache without asking, and phones do so all day. This puts
 * the present release there for the next time.
 */
function renewCachedStart(): void {
  for (const file of [location.href, 'settings.js']) fetch(file, { cache: 'no-cache' }).catch(() => undefined)
}

/** Vant's gestures listen to fingers only, which a mouse's left button then imitates. */
function imitateFinger(): void {
  // With the other buttons, a right click on a picture would close it under the browser's menu, which then copies nothing.
  const skipOthers = (event: MouseEvent) => event.button > 0 && event.stopImmediatePropagation()
  for (const type of ['mousedown', 'mouseup'] as const) window.addEventListener(type, skipOthers, true)
  void keepFetching(() => import('@vant/touch-emulator'))
}

/** Fetches what the first page does not need. */
async function fetchTheRest(): Promise<void> {
  await whenIdle()
  renewCachedStart()
  // On a slow line, all that follows would hold up the first page by seconds.
  if (isFetchingPage.value) await new Promise((resolve) => watch(isFetchingPage, resolve, { once: true }))
  void keepFetching(() => import('vant-icon-font.css'))
  if (!('ontouchstart' in window)) imitateFinger()
  await preloadForVisitors()
  // The interpreter is larger than all that the first taps need, and would take half of a slow line from them.
  await preloadPages(['pages/index'])
  await whenResting()
  await keepFetching(fetchWorkbench)
  void keepFetching(fetchInterpreter)
  await preloadPages()
  await keepFetching(fetchCharts)
}

async function start(): Promise<void> {
  await connectDevice()
  await awaitFirstStartConsent()

  definePages(pageDefinitions())
  if (import.meta.env.MODE !== 'production') (await import('@/features/developer')).addDeveloperPages()
  mountApp()
  connectServer(serverPorts())
  connectEmbedded(fetchEmbedded)
  setOwnerFinder(ownerOfPages)

  // Inside DingTalk every start signs in anew.
  if (judgeSystemEnv().isDingTalk) document.documentElement.classList.add('no-scrollbars')
  else useSessionStore().restore()

  await device.onPushTap(openPush)
  await openFirstPages()
  if (openPaths()[0] === 'pages/index') sendFirstRequests()
  const { isDingTalk, isiOS } = judgeSystemEnv()
  // An iPhone's DingTalk has no back key: its Back moves through the history, where no page lies below the app.
  startHistory({ isSwiped: systemInfo.isWrapper && isiOS, leave: isDingTalk && isiOS ? leave : undefined })
  await listenToDevice()
  void fetchTheRest()
  // The user has not asked for the update check. So its failure must not put a dialog over the login page.
  setTimeout(() => void kwUpdate({ noErrTip: true }).catch(() => undefined), UPDATE_CHECK_DELAY)
}

window.quenvoroHasStarted = true
start().catch(showStartFailure)
