import { afterEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { createOpenPage } from './openPage'
import { drawnPages } from './screen'
import { stack } from './stack'
import { createTapGuard } from './tapGuard'

interface Second {
  px?: number
  ms?: number
  /** When the next page shows, in ms after the first tap. */
  opensAt?: number
  on?: string
  isMouse?: boolean
}

const before = [drawnPages.value, stack.value] as const
afterEach(() => void ([drawnPages.value, stack.value] = before))

async function showNewPage() {
  drawnPages.value = stack.value = [createOpenPage({ path: '', query: {} }, {})]
  await nextTick()
}

test.each<[string, Second, boolean]>([
  ['at once', {}, false],
  ['by a double click', { isMouse: true, ms: 499 }, false],
  ['at once on what is tapped fast', { on: 'repeats' }, true],
  ['at once elsewhere on the page', { px: 200 }, true],
  ['a while later', { ms: 301 }, true],
  ['on a page that has just come up', { px: 200, ms: 900, opensAt: 700 }, false],
  ['on its back arrow', { px: 200, ms: 900, opensAt: 700, on: 'leaves' }, true],
  ['on a page that has shown for a moment', { px: 200, ms: 1001, opensAt: 700 }, true],
  ['by mouse on one arrow after the other', { isMouse: true, ms: 301, opensAt: 50, on: 'leaves' }, true],
])('a second tap %s', async (_, { px = 5, ms = 200, opensAt, on, isMouse }, isTaken) => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0)
  const { notePointer, guardClick } = createTapGuard()

  function tap(clientY: number, timeStamp: number, detail = 1) {
    const target = document.createElement('button')
    if (on) target.dataset[on] = ''
    const click = new MouseEvent('click', { clientY, detail, cancelable: true })
    Object.defineProperties(click, { target: { value: target }, timeStamp: { value: timeStamp } })
    guardClick(click)
    return !click.defaultPrevented
  }

  await showNewPage()
  notePointer({ pointerType: isMouse ? 'mouse' : 'touch' } as PointerEvent)
  expect(tap(100, 1000)).toBe(true)
  clock.mockReturnValue(1000 + (opensAt ?? 0))
  if (opensAt) await showNewPage()
  expect(tap(100 + px, 1000 + ms, isMouse ? 2 : 1)).toBe(isTaken)
})

test.each([
  ['input', 'div', true],
  ['div', 'div', false],
  ['input', 'button', false],
])('after a press on the %s, a click on the %s stays in the input: %s', async (pressed, clicked, stays) => {
  document.body.innerHTML = '<div><input data-reports-on-blur /><button></button></div>'
  const elementOf = (name: string) => document.querySelector<HTMLElement>(name)
  const { notePointer, guardClick } = createTapGuard()
  await showNewPage()
  document.addEventListener('click', guardClick, { once: true })
  elementOf('input')?.focus()
  notePointer({ pointerType: 'touch', target: elementOf(pressed) } as unknown as PointerEvent)
  elementOf(clicked)?.click()
  expect(document.activeElement === elementOf('input')).toBe(stays)
})
