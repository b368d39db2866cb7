import { storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    /** The current project; both texts are empty when there is none. */
    project_sn: { title: string; sn: string }
    /** The company of the supply order that was opened last. */
    h5_company_id: string
  }
}

/** What was chosen under one company or account means nothing under the next. */
export function forgetCompanyChoices(): void {
  storage.set('project_sn', { title: '', sn: '' })
  storage.remove('h5_company_id')
}
