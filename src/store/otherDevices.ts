// While the app is out of sight, its user may switch company at a PC, and at any time an administrator may take them out
// of one. Many requests name no company and go to the one where the server is: that must be the one of the open pages.
import { defineStore } from 'pinia'
import { onScopeDispose, watch } from 'vue'
import { isRefusal } from '@/server'
import { savePages, storage } from '@/shell'
import { useCompanyStore } from './companies'
import { goOn, ownerOfPages } from './lastPages'
import { useMineStore } from './mine'
import { useSessionStore } from './session'

export const useOtherDevices = defineStore('otherDevices', () => {
  const [session, mine, companies] = [useSessionStore(), useMineStore(), useCompanyStore()]

  /** The user has come back, and the server has not said yet in which company they are. */
  let isUncertain = false
  let question: Promise<void> | undefined

  async function ask(): Promise<void> {
    const owner = ownerOfPages()
    try {
      await mine.userInfoAjax({ loading: false, noErrTip: true })
    } catch (error) {
      if (isRefusal(error)) isUncertain = false
      return
    }
    isUncertain = false
    const { id } = mine.user_info.company
    if (!owner?.company.id || owner.company.id === id || companies.isSwitchUnfinished) return
    // Whoever has none is shown again how to join or create one.
    if (!id) storage.remove('isNewUser')
    // The open pages go the way of a reload.
    savePages(owner)
    session.beginAnew()
    await goOn()
  }

  async function followCompany(): Promise<void> {
    if (session.token && mine.isUserLoaded) await (question ??= ask().finally(() => (question = undefined)))
  }

  /** For whoever is about to write. A question that was lost is asked again. */
  const runningCheck = () => (isUncertain ? followCompany().then(() => !isUncertain) : undefined)

  function followVisibility(): void {
    if (document.hidden) return
    isUncertain = mine.isUserLoaded
    void followCompany()
  }

  watch(
    () => session.id,
    () => (isUncertain = false),
    { flush: 'sync' },
  )
  document.addEventListener('visibilitychange', followVisibility)
  onScopeDispose(() => document.removeEventListener('visibilitychange', followVisibility))

  return { followCompany, runningCheck }
})
