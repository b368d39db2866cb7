import type { CusFormExplain, RecordToEdit } from '@/engines/applications'
import type { RecordMessage } from '@/engines/records'
import type { CheckInPlace, ClockRecord, GroupDepartment, GroupRow, ShiftRow } from '@/server'
import type { Page } from '@/shell'
import type { PendingPunch } from './clock/sendPunch'
import type { Today } from './clock/useToday'
import type { Members } from './settings/group'

interface OutsidePunch extends PendingPunch {
  /** 1: required. */
  camera?: 0 | 1
  remark?: 0 | 1
  location: CheckInPlace[]
}

/** Opens the page for a card, which replaces a missing or wrong punch. The card may be new or saved. */
export interface RepairQuery extends Partial<Omit<RecordToEdit, 'ca_id' | 'date'>> {
  ca_id: string
  /** "YYYY-MM-DD hh:mm": when the punch was due that the card replaces. */
  date?: string
}

/** Lists the company's shifts (`listType` 1) or groups (2), to choose from them and to edit them. */
interface AttendPickRequest {
  titleText: string
  listType: 1 | 2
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
    /** With `sureBack`, the user sets neither a radius nor a name for the place. */
    'pages/custom/setMap': Page<Partial<CheckInPlace> & { sureBack?: boolean }, CheckInPlace>
    'pages/custom/checkingIn': Page<{ reissue_ca_id?: string }, undefined, CusFormExplain>
    'pages/custom/checkingInRule': Page<Omit<Today, 'clock'>>
    'pages/custom/checkingInRepair': Page<RepairQuery, undefined, Partial<CusFormExplain & RecordMessage>>
    /** `outAfter` gets what the server has taken. */
    'pages/custom/checkingInOut': Page<OutsidePunch, undefined, { outAfter: (punch: ClockRecord) => void }>
  }
}
