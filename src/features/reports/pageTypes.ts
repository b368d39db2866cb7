import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/home/report/report': Page
  }
}
