import type { Component } from 'vue'
import { delay, whenIdle } from '@/lib'
import type { PagePath, PageTable } from '.'
import { keepFetching } from './retry'

type Nothing = Record<string, never>

/**
 * What a page gets and answers. The query is plain data, which is copied and survives a reload;
 * functions, files and live records travel in the message.
 */
export interface Page<Query extends object = Nothing, Answer = undefined, Message = undefined> {
  query: Query
  answer: Answer
  message: Message
}

type PageOf<Path extends PagePath> = Path extends keyof PageTable ? PageTable[Path] : Page
export type QueryOf<Path extends PagePath> = PageOf<Path>['query']
export type AnswerOf<Path extends PagePath> = PageOf<Path>['answer']
export type MessageOf<Path extends PagePath> = PageOf<Path>['message']

export interface WindowSettings {
  pullDown?: true
  /** How many px from the bottom a list asks for more. */
  reachBottomDistance?: number
  bounce?: false
  /** In the installed iPhone app, a swipe does not close the page. In a browser, a swipe cannot be told from Back. */
  backGesture?: false
  /** The page below stays in sight, and this one fades in over so many ms. */
  transparent?: { fadeIn: number }
  /** The system's back key leaves the app from here. */
  quit?: true
  /** A link from outside may open the page, even if nobody is signed in. The page must not trust its query. */
  openByLink?: true
  /** Where an `openByLink` page leads. While nobody is signed in, only the files of these pages are fetched ahead. */
  leadsTo?: readonly string[]
  /** For a signed-in user, a link with "=look" may open the page, and passes on only these values of its query. */
  lookQuery?: readonly string[]
  /** The page is useless without its message, which a reload loses. So a reload does not bring the page back. */
  needsMessage?: true
  /** The page's file is large and seldom needed, so it is fetched only when the page opens. */
  noPreload?: true
}

export interface PageDefinition {
  settings: WindowSettings
  /** Fetches the page's file, unless its component is at hand. */
  load?: () => Promise<{ default: Component }>
  component?: Component
}

const definitions = new Map<string, PageDefinition>()

export function definePages(pages: Record<string, PageDefinition>): void {
  for (const [path, definition] of Object.entries(pages)) definitions.set(path, definition)
}

/** The window settings of a page of the table, else nothing. */
export function settingsOf(path: string): WindowSettings | undefined {
  return definitions.get(path)?.settings
}

export function loadedPage(path: string): Component | undefined {
  return definitions.get(path)?.component
}

export async function loadPage(path: string): Promise<Component | undefined> {
  const definition = definitions.get(path)
  if (definition?.load) definition.component ??= (await definition.load()).default
  return definition?.component
}

/** Files are fetched ahead after so many ms without input, since each blocks a slow phone for up to half a second. */
const REST = 1000
let lastInput = -Infinity

for (const type of ['pointerdown', 'touchmove', 'keydown', 'input'])
  window.addEventListener(type, () => (lastInput = performance.now()), { capture: true, passive: true })

/** Waits until the user has paused. */
export async function whenResting(): Promise<void> {
  while (performance.now() < lastInput + REST) await delay(REST)
  await whenIdle()
}

/** Fetches these pages' files one by one in idle moments, so that they open at once and without a network. */
export async function preloadPages(paths: Iterable<string> = definitions.keys()): Promise<void> {
  for (const path of paths) {
    const { load, component, settings } = definitions.get(path) ?? {}
    if (component || !load || settings?.noPreload) continue
    await whenResting()
    await keepFetching(() => loadPage(path))
  }
}
