// While the app is out of sight, its user may switch company at a PC, and at any time an administrator may take them out
// of one. Many requests name no company and go to the one where the server is: that must be the one of the open pages.
import { defineStore } from 'pinia'
import { onScopeDispose, watch } from 'vue'
import { isRefusal, type UserInfoRecord } from '@/server'
import { hasUnfinished, readSavedPages, savePages } from '@/shell'
import { useCompanyStore } from './companies'
import { goOn } from './lastPages'
import { useMineStore } from './mine'
import { useSessionStore } from './session'

export const useOtherDevices = defineStore('otherDevices', () => {
  const session = useSessionStore()
  const mine = useMineStore()
  const companies = useCompanyStore()

  /** The user has come back, and the server has not said yet in which company they are. */
  let isUncertain = false
  let question: Promise<void> | undefined

  async function ask(): Promise<void> {
    try {
      await mine.userInfoAjax({ loading: false, noErrTip: true })
    } catch (error) {
      if (!isRefusal(error)) return
    }
    isUncertain = false
  }

  /**
   * The open pages belong to the company that the record named until now, whoever has asked for it. A switch in the app
   * itself does no harm, unless something was entered for the old company, below it or while its answer was late, or waits in
   * the new one.
   */
  function restartIfCompanyChanged(now: UserInfoRecord, { user, company }: UserInfoRecord): void {
    if (now.user.id !== user.id || company.id === now.company.id) return
    const isHarmless = !company.id || (companies.isSwitchUnfinished && !hasUnfinished())
    const isAwaited = readSavedPages(session.userId).some((saved) => saved.company.id === now.company.id)
    if (isHarmless && !isAwaited) return
    // The open pages go the way of a reload.
    savePages({ user: session.userId, company })
    session.beginAnew()
    void goOn()
  }

  async function checkCompany(): Promise<void> {
    if (session.token && mine.isUserLoaded) await (question ??= ask().finally(() => (question = undefined)))
  }

  /** A question that was lost is asked again. */
  async function makeCertain(): Promise<boolean> {
    await companies.whenSwitched()
    isUncertain ||= companies.isSwitchUnfinished
    if (isUncertain) await checkCompany()
    return !isUncertain
  }

  /** For whoever is about to write. */
  const runningCheck = () => (isUncertain || companies.isSwitchUnfinished ? makeCertain() : undefined)

  function checkOnReturn(): void {
    if (document.hidden) return
    isUncertain = mine.isUserLoaded
    void checkCompany()
  }

  watch(
    () => session.id,
    () => (isUncertain = false),
    { flush: 'sync' },
  )
  watch(() => mine.user_info, restartIfCompanyChanged, { flush: 'sync' })
  document.addEventListener('visibilitychange', checkOnReturn)
  onScopeDispose(() => document.removeEventListener('visibilitychange', checkOnReturn))

  return { checkCompany, runningCheck }
})
