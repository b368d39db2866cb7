import type { UploadRequest } from '@/engines/media'
import type { FormField, SiteValue, UploadedFile } from '@/server'
import type { DateBounds, DateTimeType } from '@/widgets'
import type { Cell } from './model/cell'
import type { ValueKey } from './model/fillFields'

export type FlowConditions = Record<string, unknown>

/** Whose edit log it is. The approval page knows the flow instead of the application. */
export interface EditedRecord {
  dataId?: string
  ca_id?: string
  app_id?: string
  runFlowId?: string
}

/** Values that the page's rules make of others, as soon as one of these is entered. All go by the form's `valueKey`. */
export interface MadeValues {
  values: readonly string[]
  of: readonly string[]
  make: () => void
}

/** What a page says about its form. All of it is optional. */
export interface FormOptions {
  /** For the uniqueness test. A loaded record brings its own. */
  ca_id?: string
  app_id?: string
  /** The folder of the uploads; the current company's by default. */
  companyId?: string
  /** By default the script runs after changes and whenever the page shows again. The row editors get it in any case. */
  script?: 'runs' | 'runsOnShow' | 'handsOn'
  /** Under which of its keys a record holds a field's value. */
  valueKey?: ValueKey
  /** The project that restricts a field's bring-back pick when the form has none, or "no" while none is chosen. */
  bill?: (field: FormField) => string | undefined
  disableDel?: boolean
  /** Files go up directly, and this registers each. */
  throughPC?: (file: UploadedFile & { file_name: string }) => Promise<{ data: { id: string } }>

  /** What a save says of a value that is missing; "…不能为空！" by default. */
  missingText?: (field: FormField) => string
  /** The page's own checks, which come first. Gives what to tell the user, and the field if one is to blame. */
  faultOf?: (fields: readonly FormField[]) => string | { message: string; field: FormField } | undefined
  /** Brings the field of a fault into sight, if the page has folded it away. */
  unfold?: (field: FormField) => unknown
  /** The user answers for their own changes only. */
  checksChanges?: boolean

  /** What the page's own rules make of the fields: after each change, and when an input has been entered or left. */
  derive?: () => void
  /** Where two people have changed some of the others, each in their own form, such values are made anew. */
  made?: readonly MadeValues[]
  /** A saved record's flow, too, depends on the department of whoever edits it. */
  asksForStarter?: boolean
  /** A condition of the flow has another value. */
  refeFlowFun?: (conditions: FlowConditions) => void
  /** Half a second after a pick, a clear mark or a deleted card. */
  formjsFun?: (field: FormField) => void
  /** A text or an amount has been left. For an amount, `isChanged` tells whether it is another since its focus. */
  cusBlur?: (field: FormField, isChanged?: boolean) => void
  /** A save waits for what these two promise. */
  bringbackChange?: (answer: { id: string; back: Record<string, unknown> }) => unknown
  sourceDataChange?: (answer: { id: string; value: unknown }) => unknown
}

/** Where somebody is in a form. */
export interface FormPlace {
  /** The key of a cell that shows. */
  key: string
  /** Its distance in px from the upper edge of what shows. */
  top: number
}

/** What `FormHost` holds once for all the fields. */
export interface FormTools {
  openDate(
    type: DateTimeType,
    value: string,
    bounds: DateBounds,
    canClear: boolean,
  ): Promise<string | undefined>
  handleShowShare(site: SiteValue): Promise<SiteValue | undefined> | undefined
  upload(request: UploadRequest, files?: readonly File[]): Promise<void> | undefined
  previewPictures(urls: string[], start: number): void
  /** Leaves the input that is being typed in. */
  finishTyping(): void
  /** The element that draws a cell or a row, by its key. */
  find(key: string): Element | undefined
  getPlace(): FormPlace | undefined
  /** Brings the first of these that is drawn into sight. */
  reveal(cells: Cell[]): Promise<void>
}
