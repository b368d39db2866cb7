// The keys of a keyboard. Escape works as Back while something lies over the page, and the arrows move through tabs.
import { actionSheet } from './actionSheet'
import { pressBack, stack } from './stack'
import { picksWord } from './typing'

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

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

export function turnTabsOrGoBack(event: KeyboardEvent): void {
  const { key, target } = event
  const step = STEPS[key]
  const tab = target instanceof Element && target.closest('[role=tab]')
  if (step && tab) turnTabs(tab, step)
  else if (key === 'Escape' && !picksWord(event) && isCovered()) pressBack('key')
}
