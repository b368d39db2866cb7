import { defineStore } from 'pinia'
import { ref, watch } from 'vue'
import { accountRequests } from '@/server'
import { storage } from '@/shell'
import { useMineStore } from './mine'
import { useSessionStore } from './session'

const CACHE_PREFIX = 'kwClass'

/** Removes the cached messages of every company. */
export function dropMessageCaches(): void {
  storage.removeStartingWith(CACHE_PREFIX)
}

export const useMessageStore = defineStore('messages', () => {
  const session = useSessionStore()
  const mine = useMineStore()

  /** How many system messages are unread. */
  const systemMsg = ref({ length: 0 })

  function clearSystemLength(): void {
    systemMsg.value = { length: 0 }
  }

  /** Marks all system messages as read. */
  async function clearSystemLengthFn(): Promise<void> {
    await accountRequests.readSystemMessages({ uid: mine.user_info.user.id })
    clearSystemLength()
  }

  watch(() => session.id, clearSystemLength, { flush: 'sync' })

  return { systemMsg, clearSystemLengthFn }
})
