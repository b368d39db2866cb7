// What the card of a record shows, by its list's configuration.
import { fillTitle, linesOf } from '@/engines/forms'
import { filesOf } from '@/engines/media'
import { isObject, textOf, yuanText } from '@/lib'
import type { FormFile, RecordListConfig, RecordListEntry } from '@/server'

const LIST_TYPES = ['list_text', 'list_img', 'list_down', 'list_shop'] as const

export type ListType = (typeof LIST_TYPES)[number]

export const listTypeOf = (list_type: unknown) => LIST_TYPES.find((type) => type === list_type) ?? 'list_text'

/** The menu of an attachment, and the button that has opened it. */
export interface FileMenu {
  button: Element
  file: FormFile
  record: RecordListEntry
}

const LONGEST_LINE = 30

function valueText(value: unknown): string {
  if (!Array.isArray(value)) return value ? textOf(value) : ''
  const names = value.map((entry) => (isObject(entry) ? textOf(entry.name) : ''))
  return names.map((name) => name && ` ${name}`).join('')
}

function valueOf(record: RecordListEntry, key: string, { amounts = [] }: RecordListConfig): string {
  const text = valueText(record[key])
  return amounts.includes(key) ? yuanText(text) : text
}

export function headerTitle(record: RecordListEntry, config: RecordListConfig): string {
  return fillTitle(config.head.field_main_title, (key) => valueOf(record, key, config).trim())
}

export function titleVice(
  record: RecordListEntry,
  config: RecordListConfig,
  group: 'content' | 'vice',
): string[] {
  const { head, field } = config
  return linesOf(head[`field_${group}_title`], head[`field_${group}_show`]).map(({ key, label }) => {
    const line = label.replace(/#.*/s, '') + valueOf(record, key, config) + (field?.[key]?.suffix ?? '')
    return line.length > LONGEST_LINE ? `${line.slice(0, LONGEST_LINE)}...` : line
  })
}

/** The pictures of list_img, or the attachments of list_down. */
export function imgData(record: RecordListEntry, { head: { field_url = [] } }: RecordListConfig): FormFile[] {
  const keys = typeof field_url === 'string' ? [field_url] : field_url.map(({ id }) => id)
  return keys.flatMap((key) => filesOf(record[key]))
}

/** In px of the window. */
export function placeOfMenu(
  { left, top, width, height }: Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>,
  screenHeight: number,
) {
  const isAbove = screenHeight - (top + height) - 40 < 125
  return { x: left - width, y: isAbove ? top - height - 120 : top + height + 16 }
}
