import { storage } from '@/shell'

/** Both texts are empty when no project is chosen. */
interface CurrentProject {
  title: string
  sn: string
}

declare module '@/shell' {
  interface StorageTable {
    project_sn: CurrentProject
    /** The company of the supply order that was opened last. */
    h5_company_id: string
  }
}

export const currentProject = (): CurrentProject => ({ title: '', sn: '', ...storage.get('project_sn') })

export const setCurrentProject = (project: CurrentProject) => storage.set('project_sn', project)

/** What was chosen under one company or account means nothing under the next. */
export function forgetCompanyChoices(): void {
  setCurrentProject({ title: '', sn: '' })
  storage.remove('h5_company_id')
}
