// The elements that a script sees. They are made from the form's data and not from the page, so a field that is folded away
// or not drawn yet is there, too.
import { computed, type ComputedRef } from 'vue'
import { amountToEdit, plainAmount, textOf } from '@/lib'
import type { Field, ListRow } from '@/server'
import { cellsOfRow, keyOf, type Cell } from '../model/cell'
import { cardOf, firstAmountColumn, layoutOf, sumsIn } from '../model/tables'
import { holdsAmount, isMultiple } from '../model/values'
import { ROOT_KEY, type MirrorElement, type Task } from './protocol'

export interface MirrorNode extends Omit<MirrorElement, 'children'> {
  children?: MirrorNode[]
  /** A script can change the form only through `write` and `click`. */
  write?: (text: string, during: Task['kind']) => void
  click?: () => void
}

export type Mirror = Map<string, MirrorNode>

export interface MirroredPage {
  /** In this order: a whole form, a card, or the page of a table's rows. */
  rootId: 'indexForm' | 'childForm' | 'isKwList'
  cells: { readonly value: readonly Cell[] }
  /** The parent form as JSON. */
  aggregate?: string
  toast?: { attributes?: Record<string, string>; show: (text: string, during: Task['kind']) => void }
  removeCard: (list: Field<'List'>, row: ListRow) => void
  /** The key of the cell whose input has the focus. */
  typedKey?: { readonly value?: string }
}

interface Tools extends Pick<MirroredPage, 'removeCard' | 'typedKey'> {
  /** Gives the same node until something in it has changed, so that a keystroke costs one field and not the form. */
  keep: (owner: object, make: () => MirrorNode) => MirrorNode
}

export const inputKey = (cellKey: string) => `${cellKey} input`

function box(key: string, attributes: Record<string, string>, children: MirrorNode[]): MirrorNode {
  return { key, tag: 'div', attributes, children }
}

function text(key: string, className: string, content: string): MirrorNode {
  return { key, tag: 'span', attributes: { class: className }, text: content }
}

function input(key: string, className: string, value: string, write?: MirrorNode['write']): MirrorNode {
  return { key, tag: 'input', attributes: { class: className, type: 'text' }, value, write }
}

const seenText = ({ field, text }: Cell) => (holdsAmount(field) ? plainAmount(text) : text)

function controlOf(cell: Cell, { typedKey }: Tools): MirrorNode | undefined {
  const { field, key } = cell
  // An unchanged text must not turn the number 0, which counts as empty, into "0".
  const write = (value: string) => {
    if (value === seenText(cell)) return
    cell.compute(holdsAmount(field) && typedKey?.value === key ? amountToEdit(value) : value)
  }
  const writable = (className = field.field_sign) => input(inputKey(key), className, seenText(cell), write)

  switch (field.element) {
    case 'Textbox':
    case 'Data':
    case 'Think':
      return writable()
    case 'Choice':
      return isMultiple(field) ? undefined : writable()
    case 'Money':
    case 'Num':
      return cell.isEditable ? writable() : text(`${key} text`, '', seenText(cell))
    case 'Bringback':
      return writable('value')
    case 'Describe':
      return { ...writable(cell.place ? field.field_sign : field.id), tag: 'textarea' }
    case 'Slider':
      return input(inputKey(key), field.field_sign, cell.text)
    default:
      return undefined
  }
}

function rowsOf(list: Field<'List'>, tools: Tools): MirrorNode[] {
  const rowOf = (row: ListRow) =>
    box(
      keyOf(row),
      {},
      cellsOfRow(list, row).map((cell) => tools.keep(cell, () => blockOf(cell, tools))),
    )
  return list.listData.rowData.map((row) => tools.keep(row, () => rowOf(row)))
}

function cardOfRow(list: Field<'List'>, row: ListRow, { removeCard }: Tools): MirrorNode {
  const key = keyOf(row)
  const amountSign = firstAmountColumn(list.listData)?.field_sign
  const lines = cardOf(list, row).lines.map(({ column, text: content }) =>
    text(`${key}.${keyOf(column)}`, `list-row-item-content ${column.field_sign}`, content),
  )
  const amount =
    amountSign === undefined ? [] : [input(inputKey(key), amountSign, plainAmount(textOf(row[amountSign])))]
  const clear = { ...box(`${key} clear`, { class: 'force-clear' }, []), click: () => removeCard(list, row) }
  return box(key, {}, [...lines, ...amount, clear])
}

function tableOf(list: Field<'List'>, tools: Tools): MirrorNode[] {
  if (layoutOf(list) === 'cards')
    return list.listData.rowData.map((row) => tools.keep(row, () => cardOfRow(list, row, tools)))
  if (layoutOf(list) === 'inline') return rowsOf(list, tools)
  return sumsIn(list.listData).map((sum) =>
    input(`${keyOf(list)} sum ${sum.id}`, sum.id, textOf(sum.text), (value) => (sum.text = value)),
  )
}

function blockOf(cell: Cell, tools: Tools): MirrorNode {
  const { field, key } = cell
  const attributes: Record<string, string> = {
    class: `${field.customClass ?? ''}${cell.isHidden ? ' hide' : ''}`.trim(),
  }
  if (field.element !== 'Caption' && field.element !== 'Description') attributes.id = field.id
  if (field.element === 'Bringback') attributes['data-id'] = field.id

  const content = field.element === 'List' ? tableOf(field, tools) : (controlOf(cell, tools) ?? [])
  return box(key, attributes, [text(`${key} title`, '', field.title), content].flat())
}

/** What stands beside the fields. */
function ownNodes({ aggregate, toast }: MirroredPage): MirrorNode[] {
  const nodes: MirrorNode[] = []
  if (aggregate !== undefined)
    nodes.push({ key: 'aggregate', tag: 'textarea', attributes: { id: 'aggregate' }, value: aggregate })
  if (toast) {
    const attributes = { ...toast.attributes, id: 'formJsToastInput', type: 'text' }
    nodes.push({ key: 'toast', tag: 'input', attributes, value: '', write: toast.show })
  }
  return nodes
}

/** The same elements, but a script that writes into them changes nothing. */
export const withoutEffects = (mirror: Mirror): Mirror =>
  new Map(Array.from(mirror, ([key, node]) => [key, { ...node, write: undefined, click: undefined }]))

export function createMirror(page: MirroredPage): ComputedRef<Mirror> {
  const kept = new WeakMap<object, ComputedRef<MirrorNode>>()
  const tools: Tools = {
    removeCard: page.removeCard,
    typedKey: page.typedKey,
    keep(owner, make) {
      const node = kept.get(owner) ?? computed(make)
      kept.set(owner, node)
      return node.value
    },
  }
  const nodesOf = (cell: Cell) =>
    page.rootId === 'isKwList' && cell.is('List')
      ? rowsOf(cell.field, tools)
      : tools.keep(cell, () => blockOf(cell, tools))
  const own = ownNodes(page)

  return computed(() => {
    const nodes: Mirror = new Map()
    function add(node: MirrorNode) {
      nodes.set(node.key, node)
      node.children?.forEach(add)
    }
    add(box(ROOT_KEY, { id: page.rootId }, [...page.cells.value.flatMap(nodesOf), ...own]))
    return nodes
  })
}
