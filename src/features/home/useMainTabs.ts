import { inject, onScopeDispose, ref, shallowReactive, watch, type Component } from 'vue'
import { judgeSystemEnv } from '@/device'
import { debounce } from '@/lib'
import { IN_SIGHT, KEPT_TAB, onShow, onSuspend, useOwnPage } from '@/shell'
import { useAppStore, useMineStore } from '@/store'
import { mainTabs, MINE_TAB, tabOfQuery } from './mainTabs'
import { TAB_WIDGETS, type TabWidgets } from './tabWidgets'

const REFRESH_DELAY = 300

/** Which tab is shown, which tabs are built, and when one is due for `refresh`. `INDEX`, the home tab, is loaded already. */
export function useMainTabs(INDEX: Component, queryIndex: unknown, refresh: (index: number) => void) {
  const app = useAppStore()
  const mine = useMineStore()
  const { isDingTalk } = judgeSystemEnv()
  const isInSight = inject(IN_SIGHT)

  const tabs = mainTabs({ ...(inject(TAB_WIDGETS) as TabWidgets), INDEX }, isDingTalk)
  const keptTab = useOwnPage().takeKept(KEPT_TAB) as number | undefined
  const askedTab = queryIndex === undefined ? app.tabBarActiveIndex : tabOfQuery(queryIndex, isDingTalk)
  const active = ref(keptTab ?? askedTab)
  const drawTab = shallowReactive(new Set([active.value]))
  let isRefreshDue = false

  const refreshSoon = debounce((index: number) => index === active.value && refresh(index), REFRESH_DELAY)

  function switchTabFunc(index: number): void {
    if (drawTab.has(index) && (index !== active.value || index === MINE_TAB)) refreshSoon(index)
    drawTab.add(index)
    active.value = index
    app.editTabBarActiveIndex(index)
  }

  /** A hidden tab would show the old company's things until its refresh had answered. */
  function dropHiddenTabs(): void {
    for (const index of drawTab) if (index !== active.value) drawTab.delete(index)
    if (isInSight?.value) refreshSoon(active.value)
    else isRefreshDue = true
  }

  watch(
    () => mine.user_info.company.id,
    (_, left) => left && dropHiddenTabs(),
  )
  onShow(() => {
    app.editTabBarActiveIndex(active.value)
    if (isRefreshDue) refreshSoon(active.value)
    isRefreshDue = false
  })
  onSuspend(() => ({ [KEPT_TAB]: active.value }))
  onScopeDispose(refreshSoon.cancel)

  return { tabs, active, drawTab, switchTabFunc }
}
