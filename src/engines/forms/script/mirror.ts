// The elements that scripts are written against, made from the form's data and not from the page: so they are
// all there, also those that are folded away or not drawn yet.
import type { Field, FormField, ListRow } from '@/server'
import { Cell, cellsOfRow, keyOf } from '../model/cell'
import { cardOf, firstAmountColumn, layoutOf, sumsIn } from '../model/tables'
import { isMultiple, textOf } from '../model/values'
import { ROOT_KEY, type MirrorElement } from './protocol'

export interface MirrorNode extends Omit<MirrorElement, 'children'> {
  children?: MirrorNode[]
  /** Only these two reach the form. */
  write?: (text: string) => void
  click?: () => void
}

export interface MirroredPage {
  /** A form of its own, a card, or the page of rows of its one field. */
  rootId: 'indexForm' | 'childForm' | 'isKwList'
  fields: readonly FormField[]
  /** The parent form as JSON. */
  aggregate?: string
  toast?: { attributes?: Record<string, string>; show: (text: string) => void }
  removeCard: (list: Field<'List'>, row: ListRow) => void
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

function controlOf(cell: Cell): MirrorNode | undefined {
  const { field, key } = cell
  // An unchanged text must not turn the number 0, which counts as empty, into "0".
  const write = (value: string) => {
    if (value !== cell.text) cell.set(value)
  }
  const writable = (className = field.field_sign) => input(inputKey(key), className, cell.text, write)

  switch (field.element) {
    case 'Textbox':
    case 'Data':
    case 'Think':
      return writable()
    case 'Choice':
      return isMultiple(field) ? undefined : writable()
    case 'Money':
    case 'Num':
      return cell.isEditable ? writable() : text(`${key} text`, '', cell.text)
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

function rowsOf(list: Field<'List'>, page: MirroredPage): MirrorNode[] {
  return list.listData.rowData.map((row) => {
    const blocks = cellsOfRow(list, row).map((cell) => blockOf(cell, page))
    return box(keyOf(row), {}, blocks)
  })
}

function cardsOf(list: Field<'List'>, page: MirroredPage): MirrorNode[] {
  const amountSign = firstAmountColumn(list.listData)?.field_sign
  return list.listData.rowData.map((row) => {
    const key = keyOf(row)
    const lines = cardOf(list, row).lines.map(({ column, text: content }) =>
      text(`${key}.${keyOf(column)}`, `list-row-item-content ${column.field_sign}`, content),
    )
    const amount = amountSign === undefined ? [] : [input(inputKey(key), amountSign, textOf(row[amountSign]))]
    const clear = {
      ...box(`${key} clear`, { class: 'force-clear' }, []),
      click: () => page.removeCard(list, row),
    }
    return box(key, {}, [...lines, ...amount, clear])
  })
}

function tableOf(list: Field<'List'>, page: MirroredPage): MirrorNode[] {
  if (layoutOf(list) === 'cards') return cardsOf(list, page)
  if (layoutOf(list) === 'inline') return rowsOf(list, page)
  return sumsIn(list.listData).map((sum) =>
    input(`${keyOf(list)} sum ${sum.id}`, sum.id, textOf(sum.text), (value) => (sum.text = value)),
  )
}

function blockOf(cell: Cell, page: MirroredPage): MirrorNode {
  const { field, key } = cell
  const attributes: Record<string, string> = {
    class: `${field.customClass ?? ''}${cell.isHidden ? ' hide' : ''}`.trim(),
  }
  if (field.element !== 'Caption' && field.element !== 'Description') attributes.id = field.id
  if (field.element === 'Bringback') attributes['data-id'] = field.id

  const content = field.element === 'List' ? tableOf(field, page) : (controlOf(cell) ?? [])
  return box(key, attributes, [text(`${key} title`, '', field.title), content].flat())
}

/** The whole mirror, by key. */
export function mirrorOf(page: MirroredPage): Map<string, MirrorNode> {
  const { rootId, fields, aggregate, toast } = page
  const children = fields.flatMap((field) =>
    rootId === 'isKwList' && field.element === 'List' ? rowsOf(field, page) : blockOf(new Cell(field), page),
  )
  if (aggregate !== undefined)
    children.push({ key: 'aggregate', tag: 'textarea', attributes: { id: 'aggregate' }, value: aggregate })
  if (toast) {
    const attributes = { ...toast.attributes, id: 'formJsToastInput', type: 'text' }
    children.push({ key: 'toast', tag: 'input', attributes, value: '', write: toast.show })
  }

  const nodes = new Map<string, MirrorNode>()
  function add(node: MirrorNode) {
    nodes.set(node.key, node)
    node.children?.forEach(add)
  }
  add(box(ROOT_KEY, { id: rootId }, children))
  return nodes
}
