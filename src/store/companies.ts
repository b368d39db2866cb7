// Every switch of the company in this app goes through this store. The message lists follow the user record by themselves.
import { defineStore } from 'pinia'
import { readonly, ref, watch } from 'vue'
import { companyApi, type CompanyRecord } from '@/server'
import { holdMask } from '@/shell'
import { useMessageFeed } from './messages/feed'
import { useMineStore } from './mine'
import { forgetCompanyChoices } from './project'

export const useCompanyStore = defineStore('companies', () => {
  const mine = useMineStore()
  const feed = useMessageFeed()

  /** From a switch's request until its messages have come, the server may be in another company than the app. */
  const isSwitchUnfinished = ref(false)
  let lastTurn: Promise<unknown> = Promise.resolve()

  function behindMask(steps: Promise<void>): Promise<void> {
    const mask = holdMask()
    return steps.finally(() => mask.release())
  }

  /** Runs one switch after the other. The mask cannot ensure that: Back removes it together with its page. */
  function inTurn(steps: () => Promise<void>): Promise<void> {
    const turn = lastTurn.then(steps)
    lastTurn = turn.catch(() => undefined)
    return turn
  }

  async function askToSwitch(cid: string): Promise<void> {
    isSwitchUnfinished.value = true
    await companyApi.api_company_switch({ cid }, { loading: false })
    forgetCompanyChoices()
  }

  async function loadCurrentCompany(): Promise<void> {
    isSwitchUnfinished.value = true
    await mine.userInfoAjax({ loading: false })
    await feed.getNewUnreadFn()
    isSwitchUnfinished.value = false
  }

  /** `onAgreed` runs once the server has switched. If the promise rejects, the failure has been shown. */
  function switchCompany(cid: string, onAgreed?: () => unknown): Promise<void> {
    return behindMask(inTurn(() => askToSwitch(cid).then(onAgreed).then(loadCurrentCompany)))
  }

  /** After a switch that failed half-way, loads the company where the server is. A switch under way has its own mask. */
  const finishSwitch = () =>
    inTurn(() => (isSwitchUnfinished.value ? behindMask(loadCurrentCompany()) : Promise.resolve()))

  /** Call this as soon as the user has left a company. Whatever fails next, nothing more is shown of it or sent for it. */
  function forgetLeftCompany(id: string): void {
    if (id === '' || mine.user_info.company.id !== id) return
    isSwitchUnfinished.value = true
    mine.setUserInfo({ user: mine.user_info.user })
  }

  /** Unless the current company is among `companies`, switches to the default one of them, else the first, else none. */
  async function switchIfNotIn(companies: readonly CompanyRecord[]): Promise<void> {
    const currentId = mine.user_info.company.id
    if (companies.some(({ id }) => id === currentId)) return
    forgetLeftCompany(currentId)

    const next = companies.find(({ is_default }) => is_default) ?? companies[0]
    if (!next) await finishSwitch()
    else await (next.is_default ? behindMask(inTurn(loadCurrentCompany)) : switchCompany(next.id))
  }

  // The company also changes without a switch: when the user is admitted to one, or has switched at a PC.
  watch(
    () => mine.user_info.company.id,
    (_, left) => {
      if (left) forgetCompanyChoices()
      if (mine.isUserLoaded) mine.initCartFn()
    },
    { flush: 'sync' },
  )

  return {
    isSwitchUnfinished: readonly(isSwitchUnfinished),
    /** Settles once no switch is under way, however it has ended. */
    whenSwitched: () => lastTurn,
    switchCompany,
    finishSwitch,
    forgetLeftCompany,
    switchIfNotIn,
  }
})
