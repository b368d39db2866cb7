import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/object/prjSchedule': Page<{ prjName: string; project_sn: string; type: 1 | 2 }>
  }
}
