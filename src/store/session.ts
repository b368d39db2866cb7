import { defineStore } from 'pinia'
import { ref } from 'vue'
import { isObject, MINUTE, setLongTimeout } from '@/lib'
import { accountRequests, type TokenRecord } from '@/server'
import { relaunch, storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    token: TokenRecord
  }
}

/** The token is renewed this long before its end. */
const RENEWAL_LEAD = MINUTE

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

/** The sign-in token and its renewal. */
export const useSessionStore = defineStore('session', () => {
  /** Empty while signed out. */
  const token = ref('')
  /** Changes with every sign-in and sign-out. Whatever must not outlive a session watches it. */
  const id = ref(0)
  let cancelRenewal: (() => void) | undefined

  /** Takes over a token and plans its renewal. A record without `newDate` is fresh and gets stored. */
  function refreshToken(record: TokenRecord): void {
    const life = lifeLeft(record)
    if (!isTokenRecord(record) || life <= 0) {
      signOut()
      return
    }
    token.value = record.token
    if (!record.newDate) {
      storage.set('token', { token: record.token, expires: record.expires, newDate: Date.now() + life })
    }
    cancelRenewal?.()
    cancelRenewal = setLongTimeout(renew, Math.max(life - RENEWAL_LEAD, 0))
  }

  function renew(): void {
    void accountRequests.updateToken({ token: token.value }, { successFn: ({ data }) => refreshToken(data) })
  }

  /** The server counts a token's life from its last use. */
  function slide(): void {
    const stored = storage.get('token')
    // Another tab may have stored somebody else's token.
    if (stored?.token === token.value) refreshToken({ token: stored.token, expires: stored.expires })
  }

  function begin(record: TokenRecord): void {
    id.value++
    refreshToken(record)
  }

  /** Goes on with the stored session, if it still has life in it. */
  function restore(): void {
    const stored = storage.get('token')
    if (isTokenRecord(stored) && lifeLeft(stored) > 0) begin(stored)
    else storage.remove('token')
  }

  /** Ends the session without opening a page. */
  function beforeOut(): void {
    cancelRenewal?.()
    storage.remove('token')
    token.value = ''
    id.value++
  }

  function signOut(): void {
    beforeOut()
    relaunch('pages/login/index')
  }

  /** Closes all pages onto the one that this person starts from. */
  function openStartPage(): void {
    relaunch(token.value ? 'pages/index' : 'pages/login/index')
  }

  return { token, id, begin, restore, refreshToken, slide, beforeOut, signOut, openStartPage }
})
