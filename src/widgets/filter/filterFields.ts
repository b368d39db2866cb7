// A filter is the state of its fields. What is sent to the server and the chips are both read from that state,
// so the three cannot disagree. Every change makes a new field; the page's description is never written.
import type {
  EnumFilterField,
  EnumOption,
  FilterField,
  TimeFilterField,
  TimeFilterValue,
  TimeSide,
} from '@/server'
import { DATE_TIME_TYPES, periodOf, type DateTimeType } from '../pickers/dateTime'
import { LONG_PRESETS, SHORT_PRESETS } from './timePresets'

/** The conditions that are set, by key. */
export type Filter = Record<string, EnumOption['param'] | EnumOption['param'][] | TimeFilterValue>

export interface FilterChip {
  key: string
  text: string
  /** The option, for a chip of an enum field. */
  param?: EnumOption['param']
}

export const pickerTypeOf = ({ dataType }: TimeFilterField): DateTimeType =>
  DATE_TIME_TYPES[Number(dataType) - 1] ?? 'date'

export const presetsOf = ({ select }: TimeFilterField) => (select ? LONG_PRESETS : SHORT_PRESETS)

export function toggleOption(field: EnumFilterField, param: EnumOption['param']): EnumFilterField {
  const isSelect = (option: EnumOption) =>
    option.param === param ? !option.isSelect : !field.isSingle && option.isSelect
  return { ...field, value: field.value.map((option) => ({ ...option, isSelect: isSelect(option) })) }
}

/** A second tap on the chosen preset clears the field. */
export function choosePreset(field: TimeFilterField, index: number): TimeFilterField {
  return { ...field, value: index === field.value ? 0 : index, custom: { start_date: '', end_date: '' } }
}

export function setBound(field: TimeFilterField, side: TimeSide, text: string): TimeFilterField {
  return { ...field, value: -1, custom: { ...field.custom, [side]: text } }
}

function timeValueOf(field: TimeFilterField): TimeFilterValue | undefined {
  const preset = presetsOf(field)[field.value ?? 0]
  if (preset?.start) {
    const end_date = new Date().setHours(23, 59, 59, 0)
    return { start_date: preset.start(new Date()).getTime(), end_date, showText: preset.text, type: 'time' }
  }
  const { start_date, end_date } = field.custom ?? {}
  if (!start_date && !end_date) return undefined
  return {
    start_date: start_date ? periodOf(pickerTypeOf(field), start_date).start : '',
    end_date: end_date ? periodOf(pickerTypeOf(field), end_date).end : '',
    showText: '',
    type: 'time',
  }
}

export function startsAfterEnd(field: TimeFilterField): boolean {
  const { start_date = '', end_date = '' } = timeValueOf(field) ?? {}
  return start_date !== '' && end_date !== '' && start_date > end_date
}

function valueOf(field: FilterField): Filter[string] | undefined {
  if (field.type === 'time') return timeValueOf(field)
  if (field.type !== 'enum') return field.value || undefined
  const params = field.value.filter(({ isSelect }) => isSelect).map(({ param }) => param)
  return field.isSingle || params.length === 0 ? params[0] : params
}

export function filterOf(fields: readonly FilterField[]): Filter {
  const filter: Filter = {}
  for (const field of fields) {
    const value = valueOf(field)
    if (value !== undefined) filter[field.key] = value
  }
  return filter
}

function timeText({ start_date, end_date, showText }: TimeFilterValue): string {
  const [start, end] = [start_date, end_date].map((time) => {
    const date = new Date(time)
    return time === '' ? '' : `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
  })
  if (showText) return showText
  if (start && end) return `${start}~${end}`
  return start ? `${start} 之后` : `${end ?? ''} 之前`
}

export function chipsOf(field: FilterField): FilterChip[] {
  const { key } = field
  if (field.type === 'enum')
    return field.value.filter(({ isSelect }) => isSelect).map(({ param, text }) => ({ key, text, param }))
  if (field.type !== 'time') return field.value ? [{ key, text: field.value }] : []
  const value = timeValueOf(field)
  if (!value) return []
  return [{ key, text: (!value.showText && field.rangeText?.(value)) || timeText(value) }]
}

/** The field without the one condition that the chip stands for. */
export function withoutChip(field: FilterField, { key, param }: FilterChip): FilterField {
  if (field.key !== key) return field
  if (field.type === 'time') return choosePreset(field, 0)
  if (field.type !== 'enum') return { ...field, value: '' }
  const value = field.value.map((option) =>
    option.param === param ? { ...option, isSelect: false } : option,
  )
  return { ...field, value }
}
