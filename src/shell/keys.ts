// The keys of a keyboard. Escape works as Back while something lies over the page, the arrows move through tabs, and Space and
// Enter turn switches.
import { actionSheet } from './actionSheet'
import { pressBack, stack } from './stack'
import { picksWord } from './typing'

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }
/** Browsers let a key press real buttons alone, and Vant makes these of something else. */
const DRAWN_BUTTONS = 'div:is([role=switch], [role=radio], [role=button])'

function isCovered(): boolean {
  const top = stack.value.at(-1)
  return actionSheet.value !== undefined || top?.settings.transparent !== undefined || Boolean(top?.layers)
}

/** The Tab key reaches only the chosen one of Vant's `Tabs`, so the others need the arrows. */
function turnTabs(tab: Element, step: number): void {
  const tabs = [...(tab.closest('[role=tablist]')?.querySelectorAll<HTMLElement>('[role=tab]') ?? [])]
  const next = tabs[(tabs.findIndex((other) => other === tab) + step + tabs.length) % tabs.length]
  next?.click()
  next?.focus()
}

export function obeyKey(event: KeyboardEvent): void {
  const { key, target } = event
  const step = STEPS[key]
  const tab = target instanceof Element && target.closest('[role=tab]')
  if (step && tab) turnTabs(tab, step)
  else if (key === 'Escape' && !picksWord(event) && isCovered()) pressBack('key')
  else if (
    (key === ' ' || key === 'Enter') &&
    target instanceof HTMLElement &&
    target.matches(DRAWN_BUTTONS)
  ) {
    // Space would also scroll the page.
    event.preventDefault()
    target.click()
  }
}
