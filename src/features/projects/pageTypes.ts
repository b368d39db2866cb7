import type { ProjectFilter, ProjectTabGrant, ProjectTabKey } from '@/server'
import type { Page } from '@/shell'

/** Which project a page is about. */
export interface ProjectHead {
  project_sn: string
  project_name: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/index': Page
    'pages/object/prjOverview': Page<{
      head: ProjectHead
      headData: ProjectTabGrant[]
      /** The tab to begin with, if not the first. */
      tabToggle?: ProjectTabKey
    }>
    'pages/object/prjTotal': Page<{ value: ProjectFilter; type: 'sign' | 'production' }>
  }
}
