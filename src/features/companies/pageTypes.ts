import type { CompanyAppealForm } from '@/server'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/home/companyJoin': Page<{ isWait?: boolean; isFirst?: boolean }>
    /** `searchId` is the company to edit, or with `appeal` the appeal that has been accepted. */
    'pages/home/companySet': Page<{ searchId?: string; appeal?: boolean }>
    /** Shows the appeal `searchId`, or begins a new one: with `again` as a copy of that, without an id from the message. */
    'pages/home/companyAppeal': Page<{ searchId?: string; again?: boolean }, undefined, CompanyAppealForm>
  }
}
