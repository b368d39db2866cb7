import type { ApplicationEntry } from '@/server'
import { readAddress, type Address } from '@/shell'

const INVOICE_PAGES = {
  qt: '/pages/custom/otherinvoice',
  lw: '/pages/custom/laborinvoice',
  cl: '/pages/custom/materialinvoice',
  fb: '/pages/custom/subinvoice',
}

type InvoiceKind = keyof typeof INVOICE_PAGES

/** What two built-in applications need to know of others. */
export interface ApplicationLinks {
  /** The `ca_id` and the fill page of each invoice application. */
  invoicePoolProject: Partial<Record<InvoiceKind | `${InvoiceKind}Url`, string>>
  /** The `ca_id` of the repair card's application, or empty. */
  reissue_ca_id: string
}

/** The `message` of an application's page. */
export interface CusFormExplain extends Partial<Pick<ApplicationLinks, 'invoicePoolProject'>> {
  htmltext: string
}

export function linksAmong(entries: readonly ApplicationEntry[]): ApplicationLinks {
  const idOf = (url: string) => entries.find(({ custom_url }) => custom_url === url)?.ca_id
  const invoices = Object.entries(INVOICE_PAGES).flatMap(([kind, url]): [string, string][] => {
    const id = idOf(url)
    return id
      ? [
          [kind, id],
          [`${kind}Url`, `${url}Fill`],
        ]
      : []
  })
  return {
    invoicePoolProject: Object.fromEntries(invoices),
    reissue_ca_id: idOf('/pages/custom/checkingInRepair') ?? '',
  }
}

export function applicationTarget(
  { app_detail: htmltext = '', ...pageData }: ApplicationEntry,
  { invoicePoolProject, reissue_ca_id }: ApplicationLinks,
): Address & { message: CusFormExplain } {
  const { ca_id, app_id, app_name: name, list_type } = pageData
  const message = { htmltext }
  if (!pageData.custom_status)
    return { path: 'pages/workbench/indexForm', query: { ca_id, name, list_type, app_id }, message }

  const own = readAddress(pageData.custom_url ?? '')
  const [path, query] = [own.path, { ...own.query, pageData, ca_id }]
  switch (path) {
    case 'pages/custom/announcement':
      return { path: 'pages/custom/announcementList', query: { pageData }, message }
    case 'pages/custom/checkingIn':
      return { path, query: { ...query, reissue_ca_id }, message }
    case 'pages/custom/invoicePool/project':
      return { path, query, message: { htmltext, invoicePoolProject } }
    default:
      return { path, query, message }
  }
}
