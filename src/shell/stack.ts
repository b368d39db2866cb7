// `stack` lists the open pages. Every move changes it at once, through `move`, and the screen follows (screen.ts).
import { shallowRef } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { PagePath } from '.'
import { readAddress, type Address } from './address'
import { callSafely, createOpenPage, type BackSource, type OpenPage } from './openPage'
import { settingsOf, type AnswerOf, type MessageOf, type QueryOf } from './pageTable'
import { drawWhenLoaded } from './screen'
import { showToast } from './toast'
import { finishTyping } from './typing'

export const stack = shallowRef<readonly OpenPage[]>([])

/** The query may be left out if all of its values are optional. */
export type Inputs<Path extends PagePath> =
  Record<string, never> extends QueryOf<Path>
    ? [query?: QueryOf<Path>, message?: MessageOf<Path>]
    : [query: QueryOf<Path>, message?: MessageOf<Path>]

function move(next: readonly OpenPage[]): void {
  if (next.length === 0) return
  const closed = stack.value.filter((page) => !next.includes(page))
  stack.value = next
  drawWhenLoaded(next, closed)
}

function open(below: readonly OpenPage[], path: string, query: object = {}, message?: unknown) {
  const address = { path, query: deepCloneByJSON({ ...query }) }
  const page = createOpenPage(address, settingsOf(path) ?? {}, message)
  move([...below, page])
  return page
}

export function push<Path extends PagePath>(path: Path, ...[query, message]: Inputs<Path>): void {
  open(stack.value, path, query, message)
}

/** Opens a page in place of the top one. */
export function replace<Path extends PagePath>(path: Path, ...[query, message]: Inputs<Path>): void {
  open(stack.value.slice(0, -1), path, query, message)
}

/** Closes all pages and opens this one. */
export function relaunch<Path extends PagePath>(path: Path, ...[query, message]: Inputs<Path>): void {
  open([], path, query, message)
}

/** Opens a page for its answer. Settles once the page below shows again, with undefined if the user gave no answer. */
export function openForResult<Path extends PagePath>(
  path: Path,
  ...[query, message]: Inputs<Path>
): Promise<AnswerOf<Path> | undefined> {
  return new Promise((resolve) => {
    const page = open(stack.value, path, query, message)
    page.answerOpener = (answer) => resolve(answer as AnswerOf<Path> | undefined)
  })
}

/** Opens an address that a server sent, if it names a page of the table. Only the app itself may open dialogs. */
export function openAddress(address: string | Address, message?: unknown): boolean {
  const { path, query } = typeof address === 'string' ? readAddress(address) : address
  const settings = settingsOf(path)
  if (!settings || settings.transparent) {
    if (path) showToast('页面不存在')
    return false
  }
  open(stack.value, path, query, message)
  return true
}

/** Closes the top pages, but never the first. In anything delayed, use the page's own `close`. */
export function back(count = 1): void {
  const left = Math.max(stack.value.length - count, 1)
  if (left < stack.value.length) move(stack.value.slice(0, left))
}

/** Closes a page wherever it stands, with `count - 1` pages below it. */
export function closePage(page: OpenPage, count = 1): void {
  const index = stack.value.indexOf(page)
  if (index < 0) return
  const from = Math.max(index + 1 - count, Math.min(index, 1))
  move([...stack.value.slice(0, from), ...stack.value.slice(index + 1)])
}

/** The user's Back: asks the top page first, else closes it. False when there is nothing left to close. */
export function pressBack(by: BackSource): boolean {
  const top = stack.value.at(-1)
  if (!top) return false
  finishTyping()
  if ([...top.hooks.backPress].reverse().some((hook) => callSafely(() => hook(by)))) return true
  if (stack.value.length === 1 || (top.settings.quit && by === 'key')) return false
  back()
  return true
}

/** The paths of the open pages, lowest first. */
export function openPaths(): string[] {
  return stack.value.map((page) => page.path)
}

function createPages(addresses: readonly Address[]): OpenPage[] {
  return addresses.flatMap((address) => {
    const settings = settingsOf(address.path)
    return settings && !settings.transparent ? [createOpenPage(address, settings)] : []
  })
}

/** Makes these the open pages, as after a reload. The lower ones load when Back reaches them. */
export function reopen(addresses: readonly Address[]): void {
  move(createPages(addresses))
}

/** Puts these pages directly above the first one, and below those that the user has opened meanwhile. */
export function reopenAboveFirst(addresses: readonly Address[]): void {
  move([...stack.value.slice(0, 1), ...createPages(addresses), ...stack.value.slice(1)])
}
