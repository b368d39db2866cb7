import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** With `text`, it opens on the tab after `Active`. */
    'pages/mine/process': Page<{ type: 'myFlow' | 'recycle'; Active?: number; text?: string }>
    'pages/mine/approval': Page
    'pages/mine/report': Page
    'pages/mine/application': Page
  }
}
