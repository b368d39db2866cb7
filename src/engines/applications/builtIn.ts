// The applications with pages of their own, and all that the common pages know about them. By default, a tile or a
// to-do opens the page that the server names, and the common details page shows the record.
import type { InvoiceKind } from '@/server'
import type { PagePath } from '@/shell'

/** An embedded view shows the records of one application on common pages. `pageImports.ts` has the files. */
export type PageDataType =
  | 'budgetDetail'
  | 'businessPlanDetail'
  | 'depositDe'
  | 'guaranteeHandleDetail'
  | 'projectincome'
  | 'repairApproval'

export interface BuiltInApplication {
  /** The server names the application by this page: for tiles, to-dos, my flows and the recycle bin. */
  path: PagePath
  /** The page that a tile opens, if that is not `path`. */
  firstPage?: PagePath
  /** The page that shows one record. By default, the common details page does so, with its embedded view. */
  detailsPage?: PagePath
  /** The page that the common details page opens to change the record. Its query is a `RecordToEdit`. */
  editPage?: PagePath
  /** Its embedded view on the approval page and the common details page. */
  pageDataType?: PageDataType
  /** By what the embedded view finds the record. By default, that is a step of the approval flow. */
  loadsBy?: 'record' | 'flow'
  /** The approval page shows the record's fields too, below the embedded view. */
  hasFields?: true
  /** What the project's invoice pool calls it. */
  invoiceKind?: InvoiceKind
}

// prettier-ignore
export const BUILT_IN_APPLICATIONS: readonly BuiltInApplication[] = [
  { path: 'pages/custom/announcement', firstPage: 'pages/custom/announcementList' },

  { path: 'pages/custom/bond/bondIndex', pageDataType: 'depositDe', loadsBy: 'record', hasFields: true, editPage: 'pages/custom/bond/bondRevise' },
  { path: 'pages/custom/checkingInRepair', pageDataType: 'repairApproval', loadsBy: 'record', editPage: 'pages/custom/checkingInRepair' },

  { path: 'pages/custom/projectincome', pageDataType: 'projectincome', loadsBy: 'flow', detailsPage: 'pages/custom/projectincomeFill' },
  { path: 'pages/custom/budgetChange/budgetChangeIndex', pageDataType: 'budgetDetail', detailsPage: 'pages/custom/budgetChange/budgetDetail' },
  { path: 'pages/custom/businessPlan/businessPlanIndex', pageDataType: 'businessPlanDetail', detailsPage: 'pages/custom/businessPlan/businessPlanDetail' },
  { path: 'pages/custom/guaranteeHandle/guaranteeHandleIndex', pageDataType: 'guaranteeHandleDetail', detailsPage: 'pages/custom/guaranteeHandle/guaranteeHandleDetail' },

  { path: 'pages/custom/invoicePool/personal', detailsPage: 'pages/custom/invoicePool/invoiceInfo' },
  { path: 'pages/custom/invoicePool/project', detailsPage: 'pages/custom/invoicePool/invoiceInfo' },
  { path: 'pages/custom/materialinvoice', invoiceKind: 'cl' },
  { path: 'pages/custom/laborinvoice', invoiceKind: 'lw' },
  { path: 'pages/custom/subinvoice', invoiceKind: 'fb' },
  { path: 'pages/custom/otherinvoice', invoiceKind: 'qt' },
]

/** The server may also name an application by its `detailsPage`. */
export const builtInAt = (page: string) =>
  BUILT_IN_APPLICATIONS.find(({ path, detailsPage }) => path === page || detailsPage === page)

/** Where an invoice of each kind is filled in and looked at. */
export const FILL_PAGES: Record<InvoiceKind, PagePath> = {
  cl: 'pages/custom/materialinvoiceFill',
  lw: 'pages/custom/laborinvoiceFill',
  fb: 'pages/custom/subinvoiceFill',
  qt: 'pages/custom/otherinvoiceFill',
}
