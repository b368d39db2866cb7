import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/workbench/customApplication': Page
    'pages/workbench/worktableSet': Page
  }
}
