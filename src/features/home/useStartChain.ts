import { ref, watch } from 'vue'
import { openPushLink } from '@/engines/messages'
import { useSubmit } from '@/saving'
import { onShow, useOwnPage } from '@/shell'
import { useCompanyStore, useMessageFeed, useMineStore } from '@/store'
import { takeRequest } from './firstRequests'

/** Brings in what the app needs after a sign-in. After a failure it goes on from the step that failed. */
export function useStartChain(onUserLoaded: () => void) {
  const mine = useMineStore()
  const company = useCompanyStore()
  const feed = useMessageFeed()
  const { isOpen } = useOwnPage()

  const hasFailed = ref(false)
  let hasUser = false
  let hasGroups = false

  async function loadUser(): Promise<void> {
    await takeRequest('user')
    hasUser = true
    mine.initCartFn()
    if (isOpen()) onUserLoaded()
  }

  async function loadGroups(): Promise<void> {
    await takeRequest('groups')
    hasGroups = true
  }

  const { busy, submit } = useSubmit(async () => {
    // Side by side: on a slow network each round trip shows.
    const steps = [...(hasGroups ? [] : [loadGroups()]), ...(hasUser ? [] : [loadUser()])]
    await Promise.allSettled(steps)
    await Promise.all(steps)
    feed.socketHandle()
    await (company.isSwitchUnfinished ? company.finishSwitch() : feed.getNewUnreadFn())
    openPushLink()
    return true
  })

  async function run(): Promise<void> {
    if (busy.value) return
    hasFailed.value = false
    hasFailed.value = (await submit()) !== true
  }

  // Not after a dialog: it may have told of the failure, and then dialog and retry would follow each other for ever.
  onShow(
    (reason) =>
      (reason === 'page' || reason === 'app') && (hasFailed.value || company.isSwitchUnfinished) && run(),
  )
  // The feed has got its messages by itself, so the network is back.
  watch(
    () => feed.isUpToDate,
    (isUpToDate) => isUpToDate && hasFailed.value && run(),
  )

  void run()
  return { hasFailed, run }
}
