// While the app is out of sight, the user may switch company at a PC. An administrator may take them out of a company at any
// time. Many requests name no company, and count for the server's current one. It must be the company of the open pages.
import { defineStore } from 'pinia'
import { watch } from 'vue'
import { isRefusal, type UserInfoRecord } from '@/server'
import { hasUnfinished, readSavedPages, savePages, showToast } from '@/shell'
import { useCompanyStore } from './companies'
import { goOn } from './lastPages'
import { useMineStore } from './mine'
import { useSessionStore } from './session'

export const useCompanyOfPages = defineStore('companyOfPages', () => {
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
   * The open pages belong to the company that the user record named until now. After a switch in the app itself they may
   * stay, unless something unfinished is open for the old company, or saved pages wait in the new one.
   */
  function restartIfCompanyChanged(now: UserInfoRecord, { user, company }: UserInfoRecord): void {
    if (now.user.id !== user.id || company.id === now.company.id) return
    const isHarmless = !company.id || (companies.isSwitchUnfinished && !hasUnfinished())
    const isAwaited = readSavedPages(session.userId).some((saved) => saved.company.id === now.company.id)
    if (isHarmless && !isAwaited) return
    // The open pages are saved, and the app goes on as after a reload.
    savePages({ user: session.userId, company })
    session.restarts++
    // Few pages name the company, so the user would send the next record to the wrong one.
    if (now.company.id && !companies.isSwitchUnfinished)
      showToast(`已切换到【${now.company.name}】`, { duration: 3000 })
    void goOn()
  }

  async function checkCompany(): Promise<void> {
    if (session.token && mine.isUserLoaded) await (question ??= ask().finally(() => (question = undefined)))
    // Nobody is in a company yet, or any more.
    else isUncertain = false
  }

  /** Asks the server for its current company, if that is uncertain. Gives false if the server cannot be asked. */
  async function makeCertain(): Promise<boolean> {
    await companies.whenSwitched()
    isUncertain ||= companies.isSwitchUnfinished
    if (isUncertain) await checkCompany()
    return !isUncertain
  }

  /** A request that writes waits for this check, if there is one. */
  const runningCheck = () => (isUncertain || companies.isSwitchUnfinished ? makeCertain() : undefined)

  function checkOnReturn(): void {
    if (document.hidden) return
    isUncertain = true
    void checkCompany()
  }

  watch(() => mine.user_info, restartIfCompanyChanged, { flush: 'sync' })
  document.addEventListener('visibilitychange', checkOnReturn)

  return { checkCompany, runningCheck }
})
