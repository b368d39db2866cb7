import type { UploadRequest } from '@/engines/media'
import type { FormField, SiteValue, UploadedFile } from '@/server'
import type { DateBounds, DateTimeType } from '@/widgets'
import type { Cell } from './model/cell'
import type { Formula } from './model/formulas'
import type { ValueKey } from './model/makeFields'

export type FlowConditions = Record<string, unknown>

/** The record whose edit log shows. The approval page knows its `runFlowId`, and not its application. */
export interface EditedRecord {
  dataId?: string
  ca_id?: string
  app_id?: string
  runFlowId?: string
}

export interface FormOptions {
  /** For the uniqueness test. Without it, the `ca_id` of the loaded record is used. */
  ca_id?: string
  app_id?: string
  /** The folder of the uploads; the current company's by default. */
  companyId?: string
  /**
   * "runs", the default: after changes, and when the page shows again. "runsOnChange" and "runsOnShow": only after one of these.
   * "runsInRowEditors": not in the form itself.
   */
  script?: 'runs' | 'runsOnChange' | 'runsOnShow' | 'runsInRowEditors'
  /** Whatever the user enters is stored at once, so Back loses nothing. */
  storesAtOnce?: boolean
  /** Which property of a field is the key of its value in a record. */
  valueKey?: ValueKey
  /** The project that limits a Bringback pick if the form names none. "no" refuses the pick until the user chooses one. */
  bill?: (field: FormField) => string | undefined
  disableDel?: boolean
  /** Registers each uploaded file, in place of the usual request. */
  throughPC?: (file: UploadedFile & { file_name: string }) => Promise<{ data: { id: string } }>

  /** What a save says of a value that is missing; "…不能为空！" by default. */
  missingText?: (field: FormField) => string
  /** The page's own checks, which come before the form's. Gives the message, and the faulty field if there is one. */
  faultOf?: (fields: readonly FormField[]) => string | { message: string; field: FormField } | undefined
  /** Brings the field of a fault into sight, if the page has folded it away. */
  unfold?: (field: FormField) => unknown
  /** A save checks only the fields that the user has changed, or has brought into sight by a choice. */
  checksChanges?: boolean

  /** Called after each change of the fields, and when the user enters or leaves an input. */
  afterChange?: () => void
  /** By `valueKey`: how a value follows from others, such as a total. After a merge, they are computed anew in this order. */
  formulas?: Record<string, Formula>
  /** The flow of a saved record, like that of a new one, depends on the department of the user who edits it. */
  asksForStarter?: boolean
  /** Called when a condition of the flow has got another value. */
  refeFlowFun?: (conditions: FlowConditions) => void
  /** Called half a second after a picked choice or date, a cleared input, a deleted card, or a new or deleted inline row. */
  formjsFun?: (field: FormField) => void
  /** Called when the user leaves a text or an amount. For an amount, `isChanged` says whether they have changed it. */
  cusBlur?: (field: FormField, isChanged?: boolean) => void
  /** Called after a Bringback pick, and when the server has filled in a first value. A save waits for what they promise. */
  bringbackChange?: (answer: { id: string; back: Record<string, unknown> }) => unknown
  sourceDataChange?: (answer: { id: string; value: unknown }) => unknown
}

/** What `FormHost` does for all the fields. */
export interface Host {
  openDate(
    type: DateTimeType,
    value: string,
    bounds: DateBounds,
    canClear: boolean,
  ): Promise<string | undefined>
  handleShowShare(site: SiteValue): Promise<SiteValue | undefined> | undefined
  upload(request: UploadRequest, files?: readonly File[]): Promise<void> | undefined
  previewPictures(urls: string[], start: number): void
  /** The element that draws a cell or a row, by its key. */
  find(key: string): Element | undefined
  /** Brings the first of these that is drawn into sight. */
  reveal(cells: Cell[]): Promise<void>
}
