import type { CusFormExplain, RecordToEdit } from '@/engines/applications'
import type { RecordMessage } from '@/engines/records'
import type { CheckInPlace, ClockRecord } from '@/server'
import type { Page } from '@/shell'
import type { Today } from './clock/today'

export interface OutsidePunch {
  postObj: ClockRecord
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

interface SiteQuery {
  sn: string
  titleText: string
  /** The project's name. */
  subTitleText: string
}

declare module '@/shell' {
  interface PageTable {
    'pages/custom/checkingIn': Page<{ reissue_ca_id?: string }, undefined, CusFormExplain>
    'pages/custom/checkingInStatistics': Page
    'pages/custom/checkingInStatisticsDetails': Page
    'pages/custom/checkingInTeamDetails': Page
    'pages/custom/checkingInRule': Page<Omit<Today, 'clock'>>
    'pages/custom/checkingInRepair': Page<RepairQuery, undefined, Partial<CusFormExplain & RecordMessage>>
    /** `noteSending` is called before each try, since the answer may be lost, and `outAfter` after the success. */
    'pages/custom/checkingInOut': Page<
      OutsidePunch,
      undefined,
      { noteSending: (record: ClockRecord) => void; outAfter: () => void }
    >
    'pages/object/prj_attend/index': Page<{ obj: SiteQuery }>
    /** `searchList` goes into the list's request. */
    'pages/object/prjLaborUser': Page<{ option: SiteQuery & { searchList?: { labor_type: string } } }>
  }
}
