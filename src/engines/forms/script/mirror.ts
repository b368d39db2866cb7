// The elements that a form's script sees. They are made from the form's data and not from the page, so a field that is folded away
// or not drawn yet is there, too. They follow the data at once. A script changes the form only through their events.
import { effect, effectScope } from 'vue'
import { amountKey, amountToEdit, plainAmount, textOf } from '@/lib'
import type { Field } from '@/server'
import { cellsOfRow, keyOf, type Cell } from '../model/cell'
import { cardOf, firstAmountColumn, layoutOf, shownSums, takeOutRow } from '../model/tables'
import { holdsAmount, isMultiple } from '../model/values'

export interface MirroredPage {
  /** In this order: a whole form, a card, or the page of a table's rows. */
  rootId: 'indexForm' | 'childForm' | 'isKwList'
  cells: { readonly value: readonly Cell[] }
  /** Gives the parent form as JSON. */
  aggregate?: () => string
  toast?: { attributes?: Record<string, string>; show: (text: string) => unknown }
  /** Tells of a row that the script has removed. */
  announce: (list: Field<'List'>) => void
  /** The key of the cell whose input has the focus. */
  typedKey?: { readonly value?: string }
}

/** It is never shown. Whatever a script writes into its elements, nothing runs there and nothing is fetched. */
const hidden = document.implementation.createHTMLDocument()

const inputKey = (cellKey: string) => `${cellKey} input`

function text(className: string, content: string): HTMLElement {
  return Object.assign(hidden.createElement('span'), { className, textContent: content })
}

export function createMirror({ rootId, cells, aggregate, toast, announce, typedKey }: MirroredPage) {
  const scope = effectScope(true)
  const elements = new Map<string, HTMLElement>()

  /** Gives the same element for the same key. `update` runs at once, and again whenever the data that it reads change. */
  function element<Tag extends 'div' | 'input' | 'textarea'>(
    tag: Tag,
    key: string,
    update: (element: HTMLElementTagNameMap[Tag]) => void,
  ): HTMLElement {
    const known = elements.get(key)
    if (known) return known
    const made = hidden.createElement(tag)
    elements.set(key, made)
    scope.run(() => effect(() => update(made)))
    return made
  }

  function input(key: string, className: string, read: () => string, write?: (value: string) => void) {
    return element('input', inputKey(key), (made) => {
      Object.assign(made, { className, type: 'text', value: read() })
      made.oninput = () => write?.(made.value)
    })
  }

  function controlOf(cell: Cell): HTMLElement | undefined {
    const { field, key } = cell
    const read = () => (holdsAmount(field) ? plainAmount(cell.text) : cell.text)
    function write(value: string): void {
      // An unchanged text must not turn the number 0, which counts as empty, into "0".
      if (value === read()) return
      const isTyped = holdsAmount(field) && typedKey?.value === key
      // "3." stays as it is while it is typed.
      if (isTyped && amountKey(value) === amountKey(cell.text)) return
      // Until the user types a decimal point, the next digit is a whole one. After "0.00", it would be a thousandth.
      cell.compute(isTyped && !read().includes('.') ? amountToEdit(value) : value)
    }

    switch (field.element) {
      case 'Textbox':
      case 'Data':
      case 'Think':
        return input(key, field.field_sign, read, write)
      case 'Choice':
        return isMultiple(field) ? undefined : input(key, field.field_sign, read, write)
      case 'Money':
      case 'Num':
        if (!cell.isEditable) return text('', read())
        return Object.assign(input(key, field.field_sign, read, write), {
          inputMode: holdsAmount(field) ? 'decimal' : 'text',
        })
      case 'Bringback':
        return input(key, 'value', read, write)
      case 'Describe':
        return element('textarea', inputKey(key), (made) => {
          Object.assign(made, { className: cell.place ? field.field_sign : field.id, value: read() })
          made.oninput = () => write(made.value)
        })
      case 'Slider':
        return input(key, field.field_sign, read)
      default:
        return undefined
    }
  }

  const rowsOf = (list: Field<'List'>) =>
    list.listData.rowData.map((row) =>
      element('div', keyOf(row), (box) => box.replaceChildren(...cellsOfRow(list, row).map(blockOf))),
    )

  const cardsOf = (list: Field<'List'>) =>
    list.listData.rowData.map((row) =>
      element('div', keyOf(row), (box) => {
        const lines = cardOf(list, row).lines.map(({ column, text: content }) =>
          text(`list-row-item-content ${column.field_sign}`, content),
        )
        const amountSign = firstAmountColumn(list.listData)?.field_sign
        const amount =
          amountSign === undefined
            ? []
            : [input(keyOf(row), amountSign, () => plainAmount(textOf(row[amountSign])))]
        const clear = element('div', `${keyOf(row)} clear`, (mark) => {
          mark.className = 'force-clear'
          mark.onclick = () => {
            takeOutRow(list, row)
            announce(list)
          }
        })
        box.replaceChildren(...lines, ...amount, clear)
      }),
    )

  function sumsOf(list: Field<'List'>): HTMLElement[] {
    const sumOf = (id: string) => shownSums(list.listData).find((sum) => sum.id === id)
    return shownSums(list.listData).map(({ id }) =>
      input(
        `${keyOf(list)} ${id}`,
        id,
        () => textOf(sumOf(id)?.text),
        (value) => void Object.assign(sumOf(id) ?? {}, { text: value }),
      ),
    )
  }

  const tableOf = (list: Field<'List'>) =>
    ({ cards: cardsOf, inline: rowsOf, page: sumsOf })[layoutOf(list)](list)

  function blockOf(cell: Cell): HTMLElement {
    const { field, key } = cell
    return element('div', key, (block) => {
      block.className = `${field.customClass ?? ''}${cell.isHidden ? ' hide' : ''}`.trim()
      if (field.element !== 'Caption' && field.element !== 'Description') block.id = field.id
      if (field.element === 'Bringback') block.dataset.id = field.id
      const content = field.element === 'List' ? tableOf(field) : (controlOf(cell) ?? [])
      block.replaceChildren(text('', field.title), ...[content].flat())
    })
  }

  /** What stands beside the fields. */
  function ownElements(): HTMLElement[] {
    const own: HTMLElement[] = []
    if (aggregate)
      own.push(Object.assign(hidden.createElement('textarea'), { id: 'aggregate', textContent: aggregate() }))
    if (toast) {
      const made = input('toast', '', () => '', toast.show)
      for (const [name, value] of Object.entries({ ...toast.attributes, id: 'formJsToastInput' }))
        made.setAttribute(name, value)
      own.push(made)
    }
    return own
  }

  const own = ownElements()
  const root = element('div', 'root', (made) => {
    made.id = rootId
    const fields = cells.value.flatMap((cell) =>
      rootId === 'isKwList' && cell.is('List') ? rowsOf(cell.field) : blockOf(cell),
    )
    made.replaceChildren(...fields, ...own)
  })
  const page = hidden.createDocumentFragment()
  page.append(root)

  return {
    page,
    inputOf: (cellKey: string) => elements.get(inputKey(cellKey)),
    end: () => scope.stop(),
  }
}

export type Mirror = ReturnType<typeof createMirror>
