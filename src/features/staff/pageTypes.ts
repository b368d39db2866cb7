import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjDepartment': Page<{ project_sn: string; prjName: string }>
    /** Without an `id` it adds somebody. */
    'pages/object/prjDepartmentEdit': Page<{ project_sn: string; id?: string }>
    'pages/object/prjDepartmentInfo': Page<{ id: string }>
  }
}
