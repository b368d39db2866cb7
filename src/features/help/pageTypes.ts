import type { ManualType } from '@/server'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/mine/service': Page<{ name?: string }>
    /** Without an id, the page takes a new feedback. A message names an earlier one by `searchId`. */
    'pages/mine/opinionEdit': Page<{ id?: string; searchId?: string }, 'saved'>
    'pages/mine/opinionMsg': Page<{ title?: string; searchId: string }>
    /** The entries of one class, or the common problems. */
    'pages/mine/manualLists': Page<{ repository_type: ManualType; repository_id?: string }>
    'pages/mine/manualDetail': Page<{ id: string; type: ManualType }>
    'pages/mine/manualTypeLists': Page<{ repository_type: ManualType }>
  }
}
