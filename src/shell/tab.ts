import { uuid } from '@/lib'
import { tryStorage } from './storage'

/** The installed app and DingTalk have a single window. At each start, its history and its `sessionStorage` are empty. */
const hasTabs = !('Capacitor' in window || navigator.userAgent.includes('DingTalk'))

/**
 * `history.ts` keeps the name in the browser's history. A reload during a Back loses it there, and a phone that ends the browser
 * loses `sessionStorage`.
 */
function findName(): string {
  const { tab } = Object(history.state) as { tab?: string }
  return tab ?? tryStorage(() => sessionStorage.getItem('tab')) ?? uuid(8)
}

/** The name of this browser tab, also after a reload. */
export const TAB = hasTabs ? findName() : 'app'
tryStorage(() => sessionStorage.setItem('tab', TAB))
