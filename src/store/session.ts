import { defineStore } from 'pinia'
import { readonly, ref, watch } from 'vue'
import { device, judgeSystemEnv } from '@/device'
import { delay, MINUTE, SECOND, setLongTimeout } from '@/lib'
import { renewToken, type TokenRecord } from '@/server'
import { forgetAllPages, relaunch, savePages, showToast, storage } from '@/shell'
import { useMineStore } from './mine'

declare module '@/shell' {
  interface StorageTable {
    /** The token of all tabs, and whose it is. */
    token: TokenRecord & { user?: string }
    /** The user with this id has signed out here, and not signed in again since. Other tabs learn it from this. */
    [ofUser: `signedOut${string}`]: true
  }
}

/** The token is renewed this long before its end. */
const RENEWAL_LEAD = MINUTE
const RENEWAL_RETRY = 10 * SECOND
/** What another tab stores takes a moment to be seen here. */
const STORAGE_LAG = SECOND / 2
const QUIT_DELAY = 1500

export const hasSignedOut = (user: string) => storage.get(`signedOut${user}`) === true

/** Lets one tab at a time renew the token, if the browser has locks. */
function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const { locks } = navigator as Partial<Navigator>
  return locks ? locks.request('token', step) : step()
}

/** The sign-in token and its renewal. All tabs of a browser have the same user and the same token. */
export const useSessionStore = defineStore('session', () => {
  const mine = useMineStore()

  /** Empty while signed out. */
  const token = ref('')
  /** Whose session it is, or was last. */
  const userId = ref('')
  /**
   * Counts the sign-ins, the sign-outs, and how often all pages have begun anew in another company (`otherDevices.ts`).
   * Answers to requests from before are dropped. State that must end with the session watches this count.
   */
  const restarts = ref(0)
  /** The last session has ended by itself. The login page says so. */
  const hasExpired = ref(false)
  let cancelRenewal: (() => void) | undefined
  /** From the moment when the renewal is due, also while another tab does it. */
  let isRenewing = false

  /** Called as soon as it is known who has signed in. */
  function setUser(user: string): void {
    userId.value = user
    storage.remove(`signedOut${user}`)
  }

  function begin(record: TokenRecord, user = ''): void {
    restarts.value++
    hasExpired.value = false
    setUser(user)
    storeToken(record)
  }

  /** Goes on with the stored session, if it still has life in it. */
  function restore(): void {
    const stored = storage.get('token')
    if (stored && adopt(stored)) {
      // Tokens stored by earlier releases name no user, nor does the answer to every sign-in.
      setUser(stored.user || storage.get('user_info')?.id || '')
    } else {
      hasExpired.value = stored !== undefined
      storage.remove('token')
    }
  }

  /** Ends the session and opens the login page. The open pages are there again after the next sign-in of the same user. */
  function end(): void {
    if (token.value) savePages()
    cancelRenewal?.()
    if (storage.get('token')?.token === token.value) storage.remove('token')
    token.value = ''
    restarts.value++
    relaunch('pages/login/index')
  }

  /** Ends the session in every tab. Nothing that the user has typed stays on the device. */
  function signOut(): void {
    // This comes first: it keeps every tab from storing this user's pages again (see `ownerOfPages`).
    if (userId.value) storage.set(`signedOut${userId.value}`, true)
    // The server may have ended the session before, with a first try to sign out whose answer was lost.
    hasExpired.value = false
    end()
    forgetAllPages(userId.value)
  }

  /** The server has ended the session. */
  function expire(): void {
    hasExpired.value = true
    end()
    if (!judgeSystemEnv().isDingTalk) return
    showToast('请重新进入应用', { icon: 'error', mask: true })
    setTimeout(() => void device.dingTalkBridge.quitPage(), QUIT_DELAY)
  }

  /** Takes over a token whose life begins now, and stores it for all tabs. */
  function storeToken({ token: fresh, expires }: TokenRecord): void {
    const record = { token: fresh, expires, newDate: Date.now() + expires }
    if (adopt(record)) storage.set('token', { ...record, user: userId.value })
    else end()
  }

  /** Goes on with this token until the end of its life. Gives false if that is over. */
  function adopt({ token: next, expires, newDate: endOfLife = Date.now() + expires }: TokenRecord): boolean {
    const isAlive = endOfLife > Date.now()
    if (isAlive) {
      token.value = next
      planRenewal(endOfLife - RENEWAL_LEAD - Date.now(), endOfLife)
    }
    return isAlive
  }

  function planRenewal(wait: number, endOfLife: number): void {
    cancelRenewal?.()
    cancelRenewal = setLongTimeout(() => void renew(endOfLife), Math.max(wait, 0))
  }

  async function renew(endOfLife: number): Promise<void> {
    const old = token.value
    isRenewing = true
    try {
      const answer = await inTurn(async () => {
        followOtherTabs()
        return token.value === old ? renewToken(old) : undefined
      })
      // Another tab may have been faster, or the user may have signed out.
      if (token.value !== old) return
      if (answer === 'refused') await takeRefusal(old)
      else if (answer?.token) storeToken(answer)
      else if (Date.now() < endOfLife) planRenewal(RENEWAL_RETRY, endOfLife)
    } finally {
      isRenewing = false
    }
  }

  /** In another tab, the token may have been renewed, or the user may have signed out, or somebody else in. */
  function followOtherTabs(): void {
    if (!token.value) return
    if (hasSignedOut(userId.value)) return end()
    const stored = storage.get('token')
    // A token without a user has just come from a sign-in, and is stored again as soon as the server has said whose it is.
    if (!stored?.user || stored.token === token.value) return
    if (stored.user !== userId.value) end()
    else adopt(stored)
  }

  /** Waits for a newer token than this one, which the server takes no longer. False if none has come. */
  async function awaitNewerToken(old: string): Promise<boolean> {
    if (token.value === old) {
      // This waits until no tab is renewing the token.
      await inTurn(() => Promise.resolve())
      await delay(STORAGE_LAG)
    }
    followOtherTabs()
    return token.value !== '' && token.value !== old
  }

  /** The server has refused a token. True if there is a newer one; otherwise the session has ended. */
  async function takeRefusal(refused: string): Promise<boolean> {
    const hasNewer = await awaitNewerToken(refused)
    if (token.value === refused) expire()
    return hasNewer
  }

  /** Call this when the token has been used: the server counts its life from then. */
  function prolong(): void {
    // Another tab may have stored a new token, which a busy tab sees late. The old one must not be written over it.
    if (isRenewing) return
    const stored = storage.get('token')
    if (stored?.token === token.value) storeToken(stored)
  }

  // Not every answer to a sign-in names the user. Otherwise the user record does, once it has come.
  watch(
    () => mine.user_info.user,
    (user) => {
      if (!user.id || userId.value || !token.value) return
      storage.set('user_info', user)
      setUser(user.id)
      // Stores the token again, with its user.
      prolong()
    },
    { flush: 'sync' },
  )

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
    awaitNewerToken,
    takeRefusal,
    prolong,
    end,
    signOut,
  }
})
