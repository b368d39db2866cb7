import type { MessageGroup } from '@/server'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** `index` is the tab to show: 0 home, 1 projects, 3 the workbench, 4 me. */
    'pages/index': Page<{ index?: number }>
    'pages/home/listDetail': Page<Partial<Pick<MessageGroup, 'name' | 'type'>>>
  }
}
