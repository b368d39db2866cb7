import type { OrgDepartment } from '@/server'
import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    /** With an `id` it edits that department, else it adds one. Answers with what is stored. */
    'pages/mine/frameworkAdd': Page<
      { id?: string; depart_name?: string; parent_id: string; parent_name: string },
      OrgDepartment
    >
    /** Calls one contact, or writes to several. */
    'pages/mine/catalogInviteContacts': Page<{ content: string; calling?: boolean }>
    'pages/mine/invitation': Page<{ code?: string }>
    /** With `isDel`, administrators may remove the person. */
    'pages/workbench/personInfo': Page<{ id: string; isDel?: boolean }, 'removed'>
  }
}
