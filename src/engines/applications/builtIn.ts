// The applications with pages of their own, and all that the shared pages know of them. What a row leaves out goes the
// common way: a to-do or a tile opens the page that the server names, and the common details page shows the record.
import type { InvoiceKind } from '@/server'
import type { PagePath } from '@/shell'

/** The parts with which such applications show their records on common pages. `pageImports.ts` has their files. */
export type PageDataType =
  | 'budgetDetail'
  | 'businessPlanDetail'
  | 'depositDe'
  | 'guaranteeHandleDetail'
  | 'projectincome'
  | 'repairApproval'

export interface BuiltInApplication {
  /** The page by which the server names it: for its tile, its to-dos, my flows and the recycle bin. */
  path: PagePath
  /** Where its tile leads, if not there. */
  firstPage?: PagePath
  /** Shows one record. Without it, the common details page does so, with the application's part. */
  detailsPage?: PagePath
  /** Where that common page leads to change the record, with a `RecordToEdit`. */
  editPage?: PagePath
  /** Its part on the approval page and the common details page. */
  pageDataType?: PageDataType
  /** What the part loads the record by, if not by its step in the flow. */
  loadsBy?: 'record' | 'flow'
  /** The approval page shows the record's fields too, below the part. */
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

/** The server may also name an application by the page of its records. */
export const builtInAt = (page: string) =>
  BUILT_IN_APPLICATIONS.find(({ path, detailsPage }) => path === page || detailsPage === page)

const FILL_PAGES: Record<InvoiceKind, PagePath> = {
  cl: 'pages/custom/materialinvoiceFill',
  lw: 'pages/custom/laborinvoiceFill',
  fb: 'pages/custom/subinvoiceFill',
  qt: 'pages/custom/otherinvoiceFill',
}

/** Where an invoice of this kind is filled in and looked at. */
export const fillPageOf = (kind: InvoiceKind) => FILL_PAGES[kind]
