// The main page shows widgets of other rooms, which it may not import. `main.ts` provides them.
import type { Component, InjectionKey } from 'vue'

/** The widget may expose `refresh()`, which is called whenever its tab is shown again. */
export type LoadTabWidget = () => Promise<{ default: Component }>

export type TabWidgets = Record<'PROJECT' | 'WORKBENCH' | 'MINE' | 'DINGDINGHOMEPAGE', LoadTabWidget>

export const TAB_WIDGETS: InjectionKey<TabWidgets> = Symbol('tab widgets')
