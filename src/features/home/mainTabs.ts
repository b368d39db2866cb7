import { ChartColumn, FolderKanban, House, LayoutGrid, UserRound } from '@lucide/vue'
import type { Component } from 'vue'
import type { BarTab } from '@/widgets'
import type { LoadTabWidget, TabWidgets } from './tabWidgets'

export const MINE_TAB = 4

export interface MainTab extends BarTab {
  widget: LoadTabWidget | (() => { default: Component })
}

export function mainTabs(widgets: TabWidgets & { INDEX: Component }, isDingTalk: boolean): MainTab[] {
  const workbench = { text: '工作台', icon: LayoutGrid, widget: widgets.WORKBENCH }
  const report = { text: '报表', icon: ChartColumn, widget: () => import('./components/ReportTab.vue') }
  return [
    {
      index: 0,
      text: '首页',
      icon: House,
      widget: isDingTalk ? widgets.DINGDINGHOMEPAGE : () => ({ default: widgets.INDEX }),
    },
    { index: 1, text: '项目', icon: FolderKanban, widget: widgets.PROJECT },
    ...(isDingTalk
      ? [
          { ...workbench, index: 2, isCentre: true },
          { ...report, index: 3 },
        ]
      : [{ ...workbench, index: 3 }]),
    { index: MINE_TAB, text: '我的', icon: UserRound, widget: widgets.MINE },
  ]
}

/** In a query, 2 and 3 both mean the workbench, wherever its tab stands. */
export function tabOfQuery(index: unknown, isDingTalk: boolean): number {
  const wanted = Number(index)
  if (wanted === 2 || wanted === 3) return isDingTalk ? 2 : 3
  return wanted === 1 || wanted === MINE_TAB ? wanted : 0
}
