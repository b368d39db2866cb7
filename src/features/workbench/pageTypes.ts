import type { CusFormExplain } from '@/engines/applications'
import type { MessageReport } from '@/engines/messages'
import type { ApplicationEntry } from '@/server'
import type { Page } from '@/shell'
import type { Catalog } from './catalog'
import type { StorageData } from './supplyPrefill'

export interface DetailsQuery {
  ca_id: string
  id: string
  app_id?: string
  type: 'look' | 'edit'
  /** "yes": it is opened from a project, shows its reply, and cannot be changed. */
  isproject?: string
  /** Set: the message that has opened it counts as read once it is shown. */
  infoReadChange?: string
  /** Names a built-in application's own part, which gets `customData`. */
  pageDataType?: string
  customData?: { bukashijian?: string }
  app_type?: string | number
  /** Its entry in the recycle bin. */
  recycleId?: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/workbench/index': Page
    /** Without a message, these two fetch what they show. */
    'pages/workbench/customApplication': Page<Record<string, never>, undefined, Catalog>
    'pages/workbench/worktableSet': Page<Record<string, never>, undefined, { app_common: ApplicationEntry[] }>
    'pages/workbench/projectSwitcher': Page
    'pages/workbench/indexForm': Page<
      { ca_id: string; name?: string; list_type?: string; app_id?: string; storageData?: StorageData },
      undefined,
      CusFormExplain
    >
    /** `refreshList` is called after the record has been saved or voided. */
    'pages/workbench/details': Page<
      DetailsQuery,
      undefined,
      Partial<MessageReport> & { refreshList?: () => unknown }
    >
  }
}
