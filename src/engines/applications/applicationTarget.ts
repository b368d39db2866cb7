import type { ApplicationEntry, InvoiceKind } from '@/server'
import { readAddress, type Address, type PagePath } from '@/shell'
import { builtInAt } from './builtIn'

const REPAIR_PAGE: PagePath = 'pages/custom/checkingInRepair'

/** What some built-in applications need to know about others. Every built-in application gets all of it. */
export interface ApplicationLinks {
  /** The `ca_id` of each invoice application. */
  invoicePoolProject: Partial<Record<InvoiceKind, string>>
  /** The `ca_id` of the repair card's application, or empty. */
  reissue_ca_id: string
}

/** The query of an application's own page. */
export interface ApplicationQuery {
  pageData: Omit<ApplicationEntry, 'app_detail'>
}

/** The `message` of an application's page. */
export interface CusFormExplain extends Partial<Pick<ApplicationLinks, 'invoicePoolProject'>> {
  htmltext: string
}

export function linksAmong(entries: readonly ApplicationEntry[]): ApplicationLinks {
  const links: ApplicationLinks = { invoicePoolProject: {}, reissue_ca_id: '' }
  for (const { ca_id, custom_url = '' } of entries) {
    const { path } = readAddress(custom_url)
    const kind = builtInAt(path)?.invoiceKind
    if (kind) links.invoicePoolProject[kind] = ca_id
    if (path === REPAIR_PAGE) links.reissue_ca_id = ca_id
  }
  return links
}

export function applicationTarget(
  { app_detail: htmltext = '', ...pageData }: ApplicationEntry,
  { invoicePoolProject, reissue_ca_id }: ApplicationLinks,
): Address & { message: CusFormExplain } {
  const { ca_id, app_id, app_name: name, list_type } = pageData
  if (!pageData.custom_status)
    return {
      path: 'pages/workbench/indexForm',
      query: { ca_id, name, list_type, app_id },
      message: { htmltext },
    }

  const { path, query } = readAddress(pageData.custom_url ?? '')
  return {
    path: builtInAt(path)?.firstPage ?? path,
    query: { ...query, pageData, ca_id, reissue_ca_id },
    message: { htmltext, invoicePoolProject },
  }
}

interface SavedRecordKey {
  ca_id: string
  id: string
  app_id?: string
  /** The id of the record's entry in the recycle bin. */
  recycleId?: string
}

/** Where a saved record is looked at. `path` is its application's page. */
export function recordTarget(path: string, key: SavedRecordKey): Address {
  const query = { ...key, name: '详情', type: 'look' }
  const { detailsPage, pageDataType } = builtInAt(path) ?? {}
  if (detailsPage) return { path: detailsPage, query }
  const part = pageDataType ? { pageDataType, customData: { id: key.id } } : {}
  return { path: 'pages/workbench/details', query: { ...query, ...part } }
}
