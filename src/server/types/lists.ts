// The filter and the cards of a list, as the servers describe them.
import type { Flag } from './common'

export interface TextFilterField {
  type: 'search' | 'input'
  key: string
  title?: string
  placeholder?: string
  value?: string
}

export interface EnumOption {
  param: string | number
  text: string
  isSelect?: boolean
}

export interface EnumFilterField {
  type: 'enum'
  key: string
  title: string
  isSingle?: boolean
  value: EnumOption[]
}

export type TimeSide = 'start_date' | 'end_date'

export interface TimeFilterField {
  type: 'time'
  key: string
  title: string
  /** The index of the preset; -1 for the custom range. */
  value?: number
  custom?: Partial<Record<TimeSide, string>>
  /** "1" to "7", the kind of picker. */
  dataType?: string
  endYear?: number
  /** Offers the longer periods. */
  select?: boolean
  /** False hides the presets. */
  hasBasic?: boolean
  /** A page's own words for the chip of a custom range. */
  rangeText?: (range: TimeFilterValue) => string
}

export type FilterField = TextFilterField | EnumFilterField | TimeFilterField

export interface TimeFilterValue {
  /** In ms. An empty bound is open. */
  start_date: number | ''
  end_date: number | ''
  /** The preset's text; empty for a custom range. */
  showText: string
  type: 'time'
}

export interface CardLine {
  key?: string
  value?: string | number
  valType?: string
  /** Takes the whole row, not half of it. */
  is_row?: Flag
  is_warn?: Flag
  is_green?: Flag
  /** Is cut to one line. */
  is_hidden?: Flag
}

/** What a card shows of a message or a flow. */
export interface CardRecord {
  title?: string
  is_read?: Flag
  is_urgent?: Flag
  finished?: number
  content?: CardLine[]
  send_time?: number | string
  /** 2: handled. */
  status?: number
  /** 2: the user only has to read it. */
  genre?: number
}
