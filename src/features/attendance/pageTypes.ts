import type { CusFormExplain } from '@/engines/applications'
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

declare module '@/shell' {
  interface PageTable {
    'pages/custom/checkingIn': Page<{ reissue_ca_id?: string }, undefined, CusFormExplain>
    'pages/custom/checkingInRule': Page<Omit<Today, 'clock'>>
    /** `noteSending` is called before each try, since the answer may be lost, and `outAfter` after the success. */
    'pages/custom/checkingInOut': Page<
      OutsidePunch,
      undefined,
      { noteSending: (record: ClockRecord) => void; outAfter: () => void }
    >
  }
}
