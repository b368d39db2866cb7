import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** `index` is the tab to show. */
    'pages/index': Page<{ index?: number }>
  }
}
