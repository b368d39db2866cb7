import type { AddressTicks } from '@/engines/people'
import type {
  AddressEntry,
  AssociationRecord,
  BringbackRecord,
  CardHead,
  ConsoleField,
  Field,
  LinkedRowsQuery,
  ListRow,
  RelationCell,
} from '@/server'
import type { Page } from '@/shell'
import type { ParentForm } from './useForm'

interface ChoiceInformation extends Pick<Field<'Choice'>, 'type' | 'option' | 'isDict' | 'code'> {
  title?: string
  value?: unknown
  showSearch?: boolean | null
}

interface Clearable {
  /** The page offers to empty the field that has opened it, with all that a pick fills in. */
  canClear?: boolean
}

export interface ThinkQuery extends Clearable {
  option: { title: string; target: string; value?: string }
  /** The value of the field that this one depends on. */
  parameters?: string
  /** Goes with every request for the list. */
  customParam?: Record<string, unknown>
}

/** The page lists an application's records. With `head`, it lists the rows of a linked table, or of `information`. */
export interface AssociationParameter extends LinkedRowsQuery {
  head?: CardHead
  isH5Supply?: 1
  information?: AssociationRecord[]
}

/** The page shows the address book, unless the type is "bringback". */
export interface BringbackPageQuery extends Clearable {
  type?: 'bringback' | 'gg' | ''
  id?: string
  parameter?: { target: string; company_id: string; value?: string }
  /** The project that restricts the list; empty or "no" for none. */
  bill?: string
  /** The ids or names to show as ticked. */
  check?: string[]
}

interface CardRequest {
  parent: ParentForm
  /** For "h5supplyedit", its columns hold the row's values. */
  listVal: Field<'List'>
  row?: ListRow
  /** Stores a new or a changed row, or tells why it does not. */
  keepRow: (val: ListRow) => string | undefined
}

declare module '@/shell' {
  interface PageTable {
    /** Answers with one label, which is empty after "清空", or with a list of them. */
    'pages/workbench/choiceList': Page<
      { information: ChoiceInformation; closeBtn?: '0' | '1' } & Clearable,
      string | string[]
    >
    'pages/workbench/thinkList': Page<ThinkQuery, RelationCell[]>
    'pages/workbench/associationList': Page<
      { parameter: AssociationParameter } & Clearable,
      AssociationRecord[]
    >
    'pages/workbench/associationSelected': Page<
      { head: CardHead },
      undefined,
      { chosen: Set<AssociationRecord> }
    >
    /** A bring-back field gets `back`; the address book gives `value`, its ticked departments and people. */
    'pages/workbench/bringbackList': Page<
      BringbackPageQuery,
      { back?: BringbackRecord | AddressEntry; value?: AddressEntry[] }
    >
    'pages/workbench/bringbackSelected': Page<Record<string, never>, undefined, { ticks: AddressTicks }>
    /** Edits the rows of `list` in place. */
    'pages/workbench/listList': Page<
      Record<string, never>,
      undefined,
      { parent: ParentForm; list: Field<'List'> }
    >
    'pages/custom/listList2': Page<
      { type: 'listPattern' | 'listPatternEdit' | 'h5supply' | 'h5supplyedit' },
      undefined,
      CardRequest
    >
    'pages/custom/throughPCfile': Page<
      Partial<Record<keyof ConsoleField | 'uploadType' | 'limit' | 'fileSize', string | number>>
    >
  }
}
