import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjSetting': Page
    'pages/object/prjDepartment': Page<{ project_sn: string; prjName: string }>
  }
}
