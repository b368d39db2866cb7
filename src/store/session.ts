import { defineStore } from 'pinia'
import { readonly, ref } from 'vue'
import { device, judgeSystemEnv } from '@/device'
import { delay, MINUTE, SECOND } from '@/lib'
import { renewToken, type TokenRecord } from '@/server'
import { forgetAllPages, relaunch, savePages, showToast, storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    /** The session of all tabs. Whatever one tab changes here, the others follow. */
    token: TokenRecord & { user?: string }
  }
}

/** The token is renewed this long before its end. */
const RENEWAL_LEAD = MINUTE
const QUIT_DELAY = 1500

/** Who has signed in, and the token that goes with each request. All tabs of a browser have the same user and token. */
export const useSessionStore = defineStore('session', () => {
  /** Empty while signed out. */
  const token = ref('')
  /** Whose session it is, or was last. */
  const userId = ref('')
  /**
   * How often the app has begun anew: with a sign-in, a sign-out, or the pages of another company (`companyOfPages.ts`).
   * Answers to requests from before are dropped. State that must not outlive its session watches this count.
   */
  const restarts = ref(0)
  /** The last session has ended without a sign-out. The login page says so. */
  const hasExpired = ref(false)
  let renewal: Promise<void> | undefined

  /** Goes on with what a sign-in has brought. */
  function begin(record: TokenRecord, user: string | undefined): void {
    restarts.value++
    hasExpired.value = false
    adopt(record, user)
  }

  /** Goes on with the session from before the start of the app. */
  function restore(): void {
    const stored = storage.get('token')
    // Earlier releases did not store the user together with the token.
    if (stored) adopt(stored, stored.user || storage.get('user_info')?.id)
  }

  /** Goes on with this token, in all tabs. Its life begins now, unless the record says when it ends. */
  function adopt(record: TokenRecord, user: string | undefined): void {
    const { token: next, expires, newDate: endOfLife = Date.now() + expires } = record
    if (user && endOfLife > Date.now()) {
      storage.set('token', { token: next, expires, newDate: endOfLife, user })
      userId.value = user
      token.value = next
    } else {
      storage.remove('token')
      hasExpired.value = true
    }
  }

  /** After a success of the callback layer (`requestFn`), the server counts the token's life anew. */
  function prolong(): void {
    const stored = storage.get('token')
    if (stored?.token === token.value) adopt({ token: stored.token, expires: stored.expires }, stored.user)
  }

  /**
   * Runs every few seconds. So a renewal without an answer is tried again, and a phone may sleep meanwhile. A refused one changes
   * nothing: another tab may have been first, and if not, the next request ends the session.
   */
  function renewInTime(): void {
    const { newDate = Infinity } = storage.get('token') ?? {}
    if (!token.value || newDate - Date.now() > RENEWAL_LEAD) return
    renewal ??= renew().finally(() => (renewal = undefined))
  }

  async function renew(): Promise<void> {
    const old = token.value
    const record = await renewToken(old)
    if (record?.token && token.value === old) adopt(record, userId.value)
  }

  /** The server takes this token no longer. Gives true if there is a newer one. Otherwise the session has ended. */
  async function takeRefusal(refused: string): Promise<boolean> {
    if (token.value === refused) {
      // A second is enough for another tab to store what it has been given.
      await Promise.all([renewal, delay(SECOND)])
      followOtherTabs()
    }
    if (token.value === refused) expire()
    return token.value !== ''
  }

  /** The login page tells what has happened. In DingTalk nobody can sign in there, so the app closes: its next start signs in. */
  function expire(): void {
    end()
    if (!judgeSystemEnv().isDingTalk) return
    showToast('请重新进入应用', { icon: 'error' })
    setTimeout(() => void device.dingTalkBridge.quitPage(), QUIT_DELAY)
  }

  /** Opens the login page. The open pages are there again after the next sign-in of the same user. */
  function end(): void {
    savePages()
    if (storage.get('token')?.token === token.value) storage.remove('token')
    token.value = ''
    hasExpired.value = true
    restarts.value++
    relaunch('pages/login/index')
  }

  /** The user has signed out. What they have typed is forgotten, but for what is open in other tabs. */
  function signOut(): void {
    end()
    hasExpired.value = false
    forgetAllPages(userId.value)
  }

  /** Another tab may have renewed the token, or ended the session, or somebody else may have signed in there. */
  function followOtherTabs(): void {
    const stored = storage.get('token')
    const isSameUser = stored?.user === userId.value
    if (token.value && isSameUser) token.value = stored.token
    else if (token.value) end()
    else if (isSameUser) {
      // The user has signed in there again, and need not do so here. Chromium may crash if the next event reloads once more.
      userId.value = ''
      location.reload()
    }
  }

  setInterval(renewInTime, 10 * SECOND)
  window.addEventListener('storage', followOtherTabs)
  // A tab that was asleep may have heard of nothing.
  document.addEventListener('visibilitychange', followOtherTabs)

  return {
    token,
    userId: readonly(userId),
    restarts,
    hasExpired: readonly(hasExpired),
    begin,
    restore,
    prolong,
    takeRefusal,
    signOut,
  }
})
