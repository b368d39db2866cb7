import { afterEach, expect, test } from 'vitest'
import { createOpenPage } from './openPage'
import { drawnPages } from './screen'
import { stack } from './stack'
import { createTapGuard } from './tapGuard'

interface Taps {
  px: number
  ms?: number
  opensPage?: boolean
  first?: string
  on?: string
  isMouse?: boolean
}

const before = [drawnPages.value, stack.value] as const
afterEach(() => void ([drawnPages.value, stack.value] = before))

function showNewPage() {
  drawnPages.value = stack.value = [createOpenPage({ path: '', query: {} }, {})]
}

test.each([
  ['another row of the page that has just opened', { px: 200, opensPage: true }, false],
  ['what lies there under the finger', { px: 5, opensPage: true }, false],
  ['the clear mark of the input that the first has entered', { px: 5, on: 'keepsFocus' }, false],
  ['its back arrow', { px: 200, opensPage: true, on: 'leaves' }, true],
  ['another row, a while later', { px: 200, opensPage: true, ms: 301 }, true],
  ['another row of the same page', { px: 200 }, true],
  ['what has moved under the finger', { px: 5, first: 'tapsOnce' }, false],
  ['another row, once one has moved', { px: 200, first: 'tapsOnce' }, true],
  ['what lies there under the mouse', { px: 0, opensPage: true, ms: 301, isMouse: true }, false],
  ['its back arrow, by mouse', { px: 0, opensPage: true, ms: 301, isMouse: true, on: 'leaves' }, true],
])('a quick second tap on %s', (_, { px, ms = 200, opensPage, first, on, isMouse }: Taps, isTaken) => {
  const { notePointer, guardClick } = createTapGuard()

  function tap(clientY: number, timeStamp: number, mark?: string, detail = 1) {
    const target = document.createElement('button')
    if (mark) target.dataset[mark] = ''
    const click = new MouseEvent('click', { clientY, detail, cancelable: true })
    Object.defineProperties(click, { target: { value: target }, timeStamp: { value: timeStamp } })
    guardClick(click)
    return !click.defaultPrevented
  }

  showNewPage()
  notePointer({ pointerType: isMouse ? 'mouse' : 'touch' } as PointerEvent)
  expect(tap(100, 1000, first)).toBe(true)
  if (opensPage) showNewPage()
  expect(tap(100 + px, 1000 + ms, on, isMouse ? 2 : 1)).toBe(isTaken)
})

test.each([
  ['input', 'div', true],
  ['div', 'div', false],
  ['input', 'button', false],
])('after a press on the %s, a click on the %s stays in the input: %s', (pressed, clicked, stays) => {
  document.body.innerHTML = '<div><input data-reports-on-blur /><button></button></div>'
  const elementOf = (name: string) => document.querySelector<HTMLElement>(name)
  const { notePointer, guardClick } = createTapGuard()
  showNewPage()
  document.addEventListener('click', guardClick, { once: true })
  elementOf('input')?.focus()
  notePointer({ pointerType: 'touch', target: elementOf(pressed) } as unknown as PointerEvent)
  elementOf(clicked)?.click()
  expect(document.activeElement === elementOf('input')).toBe(stays)
})
