import { defineStore } from 'pinia'
import { shallowRef, watch } from 'vue'
import { homeApi, type MessageGroup } from '@/server'
import { isMsgMethod, useSessionStore } from '@/store'

// The home tab is not to show materials, chats (`im`) and warnings, so no badge counts them. They are held like all others,
// and a push opens them.
const NEVER_LISTED = ['material', 'im', 'warning']

/** The kinds of messages, in the user's order: for the home tab and for their settings. */
export const useGroupStore = defineStore('groups', () => {
  const session = useSessionStore()

  const listsData = shallowRef<readonly MessageGroup[]>([])

  async function loadGroups(): Promise<void> {
    const { data } = await homeApi.api_app_index()
    listsData.value = data.filter(({ type }) => isMsgMethod(type) && !NEVER_LISTED.includes(type))
  }

  watch(
    () => session.restarts,
    () => (listsData.value = []),
    { flush: 'sync' },
  )

  return { listsData, loadGroups }
})
