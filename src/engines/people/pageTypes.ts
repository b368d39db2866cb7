import type { AddressEntry, OrgDepartment, OrgMember } from '@/server'
import type { Page } from '@/shell'
import type { PersonPickResult } from './personPick'

/** A row of the caller's form, with the department that was chosen for it, if any. */
interface HeldDepartment {
  kemuid: string
  parent_id: string
}

declare module '@/shell' {
  interface PageTable {
    /** People and roles of the company. The message holds the present choice. */
    'pages/object/prjChoosePerson': Page<
      { source: 'members' | 'projectRoles' | 'companyRoles' },
      PersonPickResult,
      { chosen: readonly Partial<AddressEntry>[] }
    >
    /** Both lists are in the order in which the people were chosen. */
    'pages/mine/frameworkPerson': Page<{ isMultiple?: boolean }, { sendIds: string[]; sendArr: OrgMember[] }>
    /** Answers with the ticked department, or with an empty list. */
    'pages/mine/frameworkBringback': Page<{ currentDeptList?: HeldDepartment[] }, OrgDepartment[]>
  }
}
