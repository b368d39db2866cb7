import { defineStore } from 'pinia'
import { onScopeDispose, readonly, ref, watch } from 'vue'
import { device, judgeSystemEnv } from '@/device'
import { delay, isObject, MINUTE, SECOND, setLongTimeout } from '@/lib'
import { renewToken, type TokenRecord } from '@/server'
import { forgetAllPages, pressBack, relaunch, savePages, showToast, storage } from '@/shell'
import { useMineStore } from './mine'

declare module '@/shell' {
  interface StorageTable {
    token: TokenRecord
    /** The user with this id has signed out here, and not signed in again since. Tabs that were asleep learn it from this. */
    [ofUser: `signedOut${string}`]: true
  }
}

/** The token is renewed this long before its end. */
const RENEWAL_LEAD = MINUTE
const RENEWAL_RETRY = 10 * SECOND
/** What another tab stores takes a moment to be seen here. */
const STORAGE_LAG = SECOND / 2
const QUIT_DELAY = 1500

function isTokenRecord(value: unknown): value is TokenRecord {
  return (
    isObject(value) &&
    typeof value.token === 'string' &&
    value.token !== '' &&
    typeof value.expires === 'number'
  )
}

function lifeLeft({ expires, newDate }: TokenRecord): number {
  return newDate ? newDate - Date.now() : expires
}

export const hasSignedOut = (user: string) => storage.get(`signedOut${user}`) === true

/** Lets one tab at a time renew the token, if the browser has locks. */
function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const { locks } = navigator as Partial<Navigator>
  return locks ? locks.request('token', step) : step()
}

/** The sign-in token and its renewal. Several tabs may share one. */
export const useSessionStore = defineStore('session', () => {
  const mine = useMineStore()

  /** Empty while signed out. */
  const token = ref('')
  /**
   * Changes with every sign-in and sign-out, and when all pages begin anew in another company. Answers to requests from
   * before are dropped. State that must end with the session watches this id.
   */
  const id = ref(0)
  /** The last session has ended by itself. The login page says so. */
  const hasExpired = ref(false)
  /** The user has signed in elsewhere, and a dialog asks how to go on. Until they answer, no request is sent. */
  const isSuspended = ref(false)
  /** Whose session it is, or was last. */
  const userId = ref('')
  let tokenEndsAt = 0
  let cancelRenewal: (() => void) | undefined
  /** The renewal under way, which may still wait for the one of another tab. */
  let renewal: Promise<void> | undefined

  /** Another tab may have signed in somebody else, whose token is not to be touched. */
  const ownsStorage = () => (storage.get('user_info')?.id ?? '') === userId.value

  /** Takes over a token and plans its renewal. A record without `newDate` is fresh and gets stored. */
  function refreshToken(record: TokenRecord): void {
    const life = lifeLeft(record)
    if (!isTokenRecord(record) || life <= 0) {
      breakOff()
      return
    }
    token.value = record.token
    tokenEndsAt = record.newDate ?? Date.now() + life
    if (!record.newDate && ownsStorage())
      storage.set('token', { token: record.token, expires: record.expires, newDate: tokenEndsAt })
    planRenewal(Math.max(life - RENEWAL_LEAD, 0))
  }

  function planRenewal(wait: number): void {
    cancelRenewal?.()
    cancelRenewal = setLongTimeout(renew, wait)
  }

  const mayTakeStoredToken = () => token.value !== '' && userId.value !== '' && ownsStorage()

  /** Takes over what another tab has stored for the same user. False if there is nothing new. */
  function takeStoredToken(): boolean {
    const stored = storage.get('token')
    if (!mayTakeStoredToken() || !isTokenRecord(stored) || lifeLeft(stored) <= 0) return false
    if (stored.token === token.value && stored.newDate === tokenEndsAt) return false
    refreshToken(stored)
    return true
  }

  /** Looks for a newer token than the refused one. If no tab has one, ends the session and gives false. */
  async function goOnWithNewer(refused: string): Promise<boolean> {
    if (token.value === refused && mayTakeStoredToken()) await delay(STORAGE_LAG)
    if (isSuspended.value) return false
    takeStoredToken()
    if (token.value !== refused) return true
    expire()
    return false
  }

  async function askForRenewal(old: string): Promise<void> {
    // Another tab may have renewed the token while this one waited for its turn.
    if (takeStoredToken() || token.value !== old) return
    const answer = isSuspended.value ? undefined : await renewToken(old)
    if (token.value !== old) return
    if (isTokenRecord(answer)) refreshToken(answer)
    else if (answer === 'refused') await goOnWithNewer(old)
    else if (Date.now() < tokenEndsAt) planRenewal(RENEWAL_RETRY)
  }

  function renew(): void {
    const old = token.value
    const latest = inTurn(() => askForRenewal(old)).finally(() => {
      if (renewal === latest) renewal = undefined
    })
    renewal = latest
  }

  /** The server has refused a token. True if there is a newer one to go on with; otherwise the session has ended. */
  async function outlivesRefusal(refused: string): Promise<boolean> {
    await renewal
    return goOnWithNewer(refused)
  }

  /** The server counts a token's life from its last use. */
  function slide(): void {
    // Another tab may have stored a new token, which a busy tab sees late. The old one must not be written over it.
    if (renewal) return
    const stored = storage.get('token')
    if (stored?.token === token.value) refreshToken({ token: stored.token, expires: stored.expires })
  }

  /** Called as soon as it is known who has signed in. */
  function setUser(user: string): void {
    userId.value = user
    storage.remove(`signedOut${user}`)
  }

  function begin(record: TokenRecord): void {
    id.value++
    hasExpired.value = isSuspended.value = false
    setUser(storage.get('user_info')?.id ?? '')
    refreshToken(record)
  }

  /** Goes on with the stored session, if it still has life in it. */
  function restore(): void {
    const stored = storage.get('token')
    if (isTokenRecord(stored) && lifeLeft(stored) > 0) {
      begin(stored)
    } else {
      hasExpired.value = stored !== undefined
      storage.remove('token')
    }
  }

  /** All pages are about to be opened anew. */
  function beginAnew(): void {
    id.value++
  }

  /** Ends the session without opening a page. The open ones are there again after the next sign-in of the same user. */
  function beforeOut(): void {
    if (token.value) savePages()
    cancelRenewal?.()
    if (storage.get('token')?.token === token.value) storage.remove('token')
    token.value = ''
    isSuspended.value = false
    id.value++
  }

  /** Ends the session and opens the login page. The open pages are saved. */
  function breakOff(): void {
    beforeOut()
    relaunch('pages/login/index')
  }

  /** Ends the session in every tab. Nothing that the user has typed stays on the device. */
  function signOut(): void {
    if (userId.value) storage.set(`signedOut${userId.value}`, true)
    // The server may have refused a second try to sign out.
    hasExpired.value = false
    breakOff()
    forgetAllPages(userId.value)
  }

  /** In another tab, the user may have signed out, or the token may have been renewed. */
  async function followOtherTabs(): Promise<void> {
    // A tab that was asleep sees the changes one by one. So it looks again a moment later: the user may have signed in anew.
    if (hasSignedOut(userId.value)) await delay(STORAGE_LAG)
    if (token.value && hasSignedOut(userId.value)) breakOff()
    else takeStoredToken()
  }

  /** The server has ended the session. */
  function expire(): void {
    if (judgeSystemEnv().isDingTalk) {
      beforeOut()
      showToast('请重新进入应用', { icon: 'error', mask: true })
      setTimeout(() => void device.dingTalkBridge.quitPage(), QUIT_DELAY)
    } else {
      hasExpired.value = true
      breakOff()
    }
  }

  /** What a back arrow does. A page that was opened by a link has nothing below it, and leads to the start. */
  function goBack(): void {
    if (!pressBack('arrow')) relaunch(token.value ? 'pages/index' : 'pages/login/index')
  }

  // Not every answer to a sign-in names the user. Otherwise the user record does, once it has come.
  watch(
    () => mine.user_info.user,
    (user) => {
      if (!user.id || userId.value || storage.get('token')?.token !== token.value) return
      storage.set('user_info', user)
      setUser(user.id)
    },
    { flush: 'sync' },
  )

  const follow = () => void followOtherTabs()
  window.addEventListener('storage', follow)
  // A tab that was asleep may have heard of nothing.
  document.addEventListener('visibilitychange', follow)
  onScopeDispose(() => {
    window.removeEventListener('storage', follow)
    document.removeEventListener('visibilitychange', follow)
  })

  return {
    token,
    id,
    beginAnew,
    userId: readonly(userId),
    hasExpired,
    isSuspended,
    begin,
    restore,
    refreshToken,
    outlivesRefusal,
    slide,
    beforeOut,
    breakOff,
    signOut,
    goBack,
  }
})
