import type { CusFormExplain, PageDataType } from '@/engines/applications'
import type { RecordMessage, RecordQuery } from '@/engines/records'
import type { MessageReport } from '@/engines/messages'
import type { ApplicationEntry, NoticeReceiver } from '@/server'
import type { Page } from '@/shell'
import type { StorageData } from './supplyPrefill'

interface DetailsQuery extends RecordQuery {
  /** Names a built-in application's embedded view, which gets `customData`. */
  pageDataType?: PageDataType
  customData?: { id?: string; bukashijian?: string }
  app_type?: string | number
}

/** The application, as its tile hands it on. */
type NoticeApplication = Pick<ApplicationEntry, 'ca_id' | 'app_id' | 'app_name'>

declare module '@/shell' {
  interface PageTable {
    'pages/workbench/indexForm': Page<
      { ca_id: string; name?: string; list_type?: string; app_id?: string; storageData?: StorageData },
      undefined,
      CusFormExplain
    >
    'pages/workbench/details': Page<DetailsQuery, undefined, RecordMessage>

    'pages/custom/announcementList': Page<{ pageData: NoticeApplication }, undefined, CusFormExplain>
    /** "edit" changes the notice `id`. With a `type` it is only looked at. */
    'pages/custom/announcement': Page<
      { pageData: NoticeApplication; edit?: '1'; id?: string; type?: string },
      undefined,
      CusFormExplain
    >
    /** The query also has the fields of the message that opened the page. */
    'pages/workbench/noticeDetail': Page<{ searchId: string }, undefined, Partial<MessageReport>>
    'pages/workbench/noticeReceive': Page<
      Record<string, never>,
      undefined,
      { readPerson: NoticeReceiver[]; noreadPerson: NoticeReceiver[] }
    >
  }
}
