// Forms as the server defines them, and as they are saved and loaded.
import type { SiteValue } from './common'
import type { FlowLogEntry, FlowNode, FlowStep, ReplyRecord } from './flows'

/** On when it is 1, "1" or true. */
export type FormFlag = boolean | number | string

export interface FormFile {
  id: string
  /** With or without its extension. */
  title: string
  type: string
  /** An address without a scheme lies in the bucket. */
  url: string
}

export interface DictItem {
  dict_label: string
  dict_value?: string | number
  dict_type?: string
}

export type CodeDict = Record<string, DictItem[]>

/** The field `id` receives what a picked record holds under `val`. */
export interface FillRule {
  id: string
  val: string
  tit?: string
}

/** The cells by their column's `field_sign`. A row that has been saved has an `id`. */
export interface ListRow {
  [field_sign: string]: unknown
  id?: string
  pk_id?: string
}

export interface ColumnSum {
  id: string
  title: string
  text: number | string
}

export interface ListData {
  header: FormField[]
  rowData: ListRow[]
  summation?: Record<string, ColumnSum> | []
  subheading?: string
}

/** Templates whose words name a record's keys between "#" marks. */
export interface CardHead {
  field_main_title?: string
  field_vice_title?: string
  field_vice_show?: string
}

interface Kind<Element extends string, Value = string | number> {
  element: Element
  id: string
  field_sign: string
  field_sign_as?: string
  title: string
  prompt?: string
  value?: Value | null
  /** On: editable. */
  status?: FormFlag
  isRequired?: FormFlag
  isHidden?: FormFlag
  /** The help text. */
  paralanguage?: string
  /** Classes of the field's line. `hide` hides it, and a page colours it by others, as `CostForm.vue` does. */
  customClass?: string
  /** The picker field that fills this one. */
  relevanceId?: string
  /** The system source of a new form's value. */
  fromId?: string
  isAutomatic?: FormFlag
  baseRules?: string
  code?: string
  type?: string
  /** The unit after the value. */
  suffix?: string
  /** Set by the app, not by the server: the value is an amount in yuan, even in a field for texts. */
  isAmount?: true
  /** Set by the app, too: the user has typed into the field or picked for it; in a table, into any of its rows. */
  isTouched?: true
  /** If the field is a column of a table, the column is summed. */
  is_total?: FormFlag
}

interface Picker<Element extends string> extends Kind<Element> {
  target?: string
  relevance?: FillRule[]
  link_table?: string
}

interface SliderConfig {
  step?: number | string
  min?: number | string
  max?: number | string
  activeColor?: string
  backgroundColor?: string
  blockSize?: number | string
  blockColor?: string
}

interface FieldKinds {
  Caption: Kind<'Caption', never> & { styles?: string }
  Textbox: Kind<'Textbox'> & { isVerify?: FormFlag; toModule?: string }
  /** A text that is read from a picture or a PDF. That file lies at `url`. */
  Photograph: Kind<'Photograph'> & { url?: string; isDigits?: FormFlag }
  Img: Kind<'Img', string>
  Money: Kind<'Money'> & { unit?: string; rmb?: FormFlag; thousandth?: FormFlag }
  Num: Kind<'Num'> & { numBaseRule?: string }
  Describe: Kind<'Describe'> & { maxNum?: number | string }
  Choice: Kind<'Choice', string | number | string[]> & {
    type: 'single' | 'multiple'
    option?: (string | DictItem)[]
    isDict?: FormFlag
    isOnly?: FormFlag
    /** By option, the ids of the fields that it shows and requires. */
    relationShow?: Partial<Record<string, string[]>>
  }
  Data: Kind<'Data', string> & {
    dataType?: 'time' | 'date' | 'dateTime' | 'dateMonth'
    defaultTime?: FormFlag
    start?: string
    end?: string
    dateFields?: 'year' | 'month' | 'day'
  }
  Association: Picker<'Association'>
  Affiliated: Picker<'Affiliated'> & {
    /** The `field_sign` of the field that links to `link_table`. */
    properties?: string
    isH5Supply?: FormFlag
    /** The rows that a supplier may pick from. */
    h5option?: { information: Record<string, unknown>[] }
  }
  Bringback: Picker<'Bringback'> & { changeDelRelevance?: string[]; forcedPrjSn?: FormFlag }
  /** `parameters` is the id of the field on which the suggestions depend. */
  Think: Picker<'Think'> & { parameters?: string }
  File: Kind<'File', (FormFile | null)[] | ''> & {
    limit?: number | string
    /** In MB. */
    fileSize?: number | string
    onlyPictures?: FormFlag
    onlyDocuments?: FormFlag
  }
  Site: Kind<'Site', SiteValue | ''> & { showDetail?: boolean; inDetailTitle?: string }
  List: Kind<'List', never> & {
    listData: ListData
    /** "0" or none: a page of rows; "1": cards; "2": rows inside the form. */
    pattern?: string | number
    showTitle?: { left?: string; right?: string }
    showList?: string[]
    kwCustomTyPe?: string
  }
  Switch: Kind<'Switch', FormFlag>
  Slider: Kind<'Slider'> & { customConfig?: SliderConfig }
  Description: Kind<'Description', never> & { describe?: string }
  slot: Kind<'slot', unknown>
}

export type FieldKind = keyof FieldKinds
export type Field<Element extends FieldKind> = FieldKinds[Element]

/** Kinds that a business page draws itself. The server may also send kinds that nobody here knows. */
type PageField = Kind<'Jieshouren' | 'Editor' | 'customTextbox', unknown>

export type FormField = FieldKinds[FieldKind] | PageField

export interface FormDefinition {
  table_field: FormField[]
  /** The `field_sign`s whose values decide the flow. */
  condition_field?: string[]
  table_js?: string
}

/** 2 runs an approval flow; 1 is only saved and sent to readers. */
export type AppType = 1 | 2

export interface ApplicationDefinition extends FormDefinition {
  app_type: AppType
  company_id?: string
  ca_id?: string
  uid?: string
  application?: { app_detail?: string }
}

export interface RecordKey {
  uid: string
  ca_id: string
  id: string
}

/** Within an approval, the step of the flow stands for the record. */
export type EitherKey = RecordKey | Pick<FlowStep, 'run_flow_step_id'>

/** A flag that is SET forbids the action: `is_edit` to modify the record, `is_repeal` to void it. */
export interface RecordLocks {
  is_edit?: FormFlag
  is_repeal?: FormFlag
}

export type RecordValues = Record<string, unknown> &
  RecordLocks & { ca_id?: string; company_id?: string; project_sn?: string }

/** The record of a built-in application. If it has no `main`, its locks are in `data` itself. */
export interface BusinessRecord extends Pick<RecordView, 'flow' | 'log'> {
  data: RecordLocks & { main?: RecordValues }
  config?: { expedite_status?: FormFlag }
}

/** The record of a built-in application, as that application's own request gives it. */
export interface DetailRecord extends Pick<RecordView, 'flow' | 'log'> {
  data: { main: RecordValues; detail?: Record<string, unknown> }
  config?: { expedite_status?: FormFlag; table_js?: string }
}

/** The key in `detail` under which rows are sent, by the `field_sign` of their table or slot. */
export type ListKeys = Partial<Record<string, string>>

export interface RecordView {
  /** `main`, and the rows of each List field under its `field_sign`. */
  data: {
    [field_sign: string]: unknown
    main: RecordValues
  }
  config: FormDefinition & {
    app_type: AppType
    code?: string[]
    expedite_status: FormFlag
    application: { app_name?: string; app_detail?: string }
    app_table: { table_name: string }
  }
  flow?: FlowNode[]
  log?: FlowLogEntry[]
  reply?: ReplyRecord
}

export interface SubmitField {
  id: string
  element: string
  field_sign: string
  value?: unknown
  listData?: ListData
  isAutomatic?: FormFlag
}

/** Most requests to the main server name the company and the user, beside the token. */
export interface Caller {
  company_id: string
  uid: string
}

export interface RecordSave extends Caller {
  ca_id: string
  id?: string
  table_field: SubmitField[]
  expedite_status: 0 | 1
  /** The shipment that is taken into stock. */
  supply_id?: string
  flow?: FlowNode[]
}

/** The save of a built-in application: values by their `field_sign`, and rows in `detail` under the keys of `ListKeys`. */
export interface ApplicationSubmitBody extends Pick<RecordSave, 'ca_id' | 'id' | 'expedite_status' | 'flow'> {
  [field_sign: string]: unknown
  detail: Record<string, unknown>
}

/** What a project may cost, as its last approved budget change says. Without such a change, there is no `main`. */
export interface ProjectBudget {
  main?: Record<string, unknown>
  labor?: ListRow[]
  material?: ListRow[]
  other?: ListRow[]
}

export interface ValueChange {
  type: string
  field_sign: string
  id: string
  title: string
  oldVal: unknown
  value: unknown
  elType: string | false
  status?: FormFlag
  isHidden?: FormFlag
}

export interface ListChange extends Pick<ValueChange, 'field_sign' | 'id' | 'title'> {
  type: 'List'
  dels: ListRow[]
  /** `index` counts the loaded rows from 1. */
  edits: { index: number; value: ValueChange[] }[]
  adds: ListRow[]
}

/** A record list that deletes a file posts only the title and `dels`. */
export interface FileChange extends Partial<Pick<ValueChange, 'field_sign' | 'id'>> {
  type: 'File'
  title: string
  dels?: Omit<FormFile, 'url'>[]
  adds?: Omit<FormFile, 'url'>[]
}

export type FieldChange = ValueChange | ListChange | FileChange

export interface FormEditLog {
  /** Absent for an edit, "del" for a deletion, anything else for a restoration. */
  type?: string
  username: string
  create_time: string
  content?: FieldChange[]
}

/** The record that a history belongs to. The approval page names it by its flow instead of its application. */
export interface EditLogOwner {
  data_id?: string
  ca_id?: string
  app_id?: string
  run_flow_id?: string
  run_flow_step_id?: string
}

/** A `Data` field, as the lists of built-in applications call it. */
export interface DateCriterion extends Omit<FieldKinds['Data'], 'element'> {
  element: 'Date'
  /** A range without an end also gets a chip. */
  showsOpenEnd?: true
}

export type ListFields = Partial<Record<string, FormField | DateCriterion>>

export interface RecordListConfig {
  head: CardHead & {
    field_content_title?: string
    field_content_show?: string
    /** The picture fields of list_img, or the attachment's key of list_down. */
    field_url?: { id: string }[] | string
  }
  search?: { field_id: string }[]
  field?: ListFields
  /** The keys that hold amounts in yuan. Set by the app, not by the server. */
  amounts?: readonly string[]
}

export interface RecordListEntry {
  [key: string]: unknown
  /** In list_down, a record comes once for each of its files. */
  id: string
  ca_id: string
  /** 100 approved, 10 voided. */
  status?: number | string
  reply?: ReplyRecord
}

/** The criteria by `field_id`. */
export type ListSearch = Record<string, { field_value: string | (string | null)[]; field_type: string }>

export interface RecordListQuery extends Caller {
  ca_id: string
  /** 0 asks for the configuration. */
  link_status: 0 | 1
  page: number
  search?: ListSearch
}

export interface RecordList {
  /** On: the cards of list_img take replies. */
  reply_status?: FormFlag
  reply_title?: string
  config?: RecordListConfig
  content: { list?: RecordListEntry[]; last_page: number }
}
