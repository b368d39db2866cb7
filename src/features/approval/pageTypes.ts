import type { PageDataType } from '@/engines/applications'
import type { MessageReport } from '@/engines/messages'
import type { FlowStep } from '@/server'
import type { Page } from '@/shell'
import type { RequestLink } from './requests/families'
import type { ActionQuery } from './step/stepActions'

interface ExamineQuery extends FlowStep {
  /** The record's id. */
  id?: string
  /** Names the built-in application whose own detail shows the record. The detail gets `customData`. */
  pageDataType?: PageDataType
  customData?: object
}

type BatchPage = Page<Record<string, never>, undefined, Pick<RequestLink, 'refresh'>>
/** A request from the list comes whole in the message; any other is fetched by `searchId`. */
type DetailPage = Page<{ searchId?: string }, undefined, Partial<MessageReport & RequestLink>>

declare module '@/shell' {
  interface PageTable {
    'pages/home/examine': Page<ExamineQuery, undefined, Partial<MessageReport>>
    'pages/workbench/approvalTemplates': Page<ActionQuery, 'done'>
    /** With `text`, the page opens on the tab after `Active`. */
    'pages/mine/process': Page<{ type?: 'myFlow' | 'recycle'; Active?: number; text?: string }>
    'pages/mine/approvalBatch': BatchPage
    'pages/mine/approvalDetail': DetailPage
    'pages/mine/reportBatch': BatchPage
    'pages/mine/reportDetail': DetailPage
    'pages/mine/applicationBatch': BatchPage
    'pages/mine/applicationDetail': DetailPage
  }
}
