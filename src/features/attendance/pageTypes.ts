import type { CusFormExplain, RecordToEdit } from '@/engines/applications'
import type { RecordMessage } from '@/engines/records'
import type { CheckInPlace, ClockRecord, GroupDepartment, GroupRow, ShiftRow } from '@/server'
import type { Page } from '@/shell'
import type { BegunPunch } from './clock/sendPunch'
import type { Today } from './clock/today'
import type { Members } from './settings/group'

interface OutsidePunch extends BegunPunch {
  /** 1: required. */
  camera?: 0 | 1
  remark?: 0 | 1
  location: CheckInPlace[]
}

/** What the workbench, the statistics and a saved card's page open it with. */
export interface RepairQuery extends Partial<Omit<RecordToEdit, 'ca_id' | 'date'>> {
  ca_id: string
  /** "YYYY-MM-DD hh:mm", for which punch. */
  date?: string
}

/** Which of the company's shifts (1) or groups (2) are listed, and whether they can be chosen. */
interface AttendPickRequest {
  titleText: string
  listType: 1 | 2
  isCheck?: boolean
  isMultiple?: boolean
  checkData?: { id: string }[]
}

type Editor = Page<{ id?: string }>

declare module '@/shell' {
  interface PageTable {
    'pages/custom/editGroup': Editor
    'pages/custom/editShift': Editor
    'pages/custom/addRepairRule': Editor
    'pages/custom/shiftGroup': Page<AttendPickRequest, (ShiftRow | GroupRow)[]>
    'pages/object/prjChooseData': Page<
      Record<string, never>,
      undefined,
      { user: Members; userBack: (user: Members) => void }
    >
    'pages/object/prjDepartConfig': Page<
      Record<string, never>,
      undefined,
      { depart: GroupDepartment[]; kwDepartState: (depart_id: string, isJoin: 0 | 1) => void }
    >
    /** With `sureBack`, only the place counts: it gets neither a radius nor a name of its own. */
    'pages/custom/setMap': Page<Partial<CheckInPlace> & { sureBack?: boolean }, CheckInPlace>
    'pages/custom/checkingIn': Page<{ reissue_ca_id?: string }, undefined, CusFormExplain>
    'pages/custom/checkingInRule': Page<Omit<Today, 'clock'>>
    'pages/custom/checkingInRepair': Page<RepairQuery, undefined, Partial<CusFormExplain & RecordMessage>>
    /** `outAfter` gets what the server has taken. */
    'pages/custom/checkingInOut': Page<OutsidePunch, undefined, { outAfter: (punch: ClockRecord) => void }>
  }
}
