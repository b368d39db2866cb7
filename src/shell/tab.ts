import { uuid } from '@/lib'
import { tryStorage } from './storage'

/** The installed app and DingTalk have a single window. At each start, its history and its `sessionStorage` are empty. */
const hasTabs = !('Capacitor' in window || navigator.userAgent.includes('DingTalk'))

/** A new start in the same tab finds no name in the history, and a phone that ends the browser loses `sessionStorage`. */
function findName(): string {
  const { tab } = Object(history.state) as { tab?: string }
  return tab ?? tryStorage(() => sessionStorage.getItem('tab')) ?? uuid(8)
}

/** The name of this browser tab. `savedPages.ts` stores under it what is open here. */
export const TAB = hasTabs ? findName() : 'app'
tryStorage(() => sessionStorage.setItem('tab', TAB))
