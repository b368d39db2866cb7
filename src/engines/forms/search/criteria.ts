// The criteria by which a list of records is searched. The request's `search` and the chips are derived from them.
import type { DateCriterion, Field, FormField, ListSearch, RecordListConfig } from '@/server'
import { labelOf } from '../model/values'

export interface Criterion {
  field_id: string
  field: FormField | DateCriterion
  /** The labels that a Choice offers, and those that are chosen. */
  options: string[]
  labels: string[]
  /** The text. Of an amount or a date, `value` is the lower bound and `value2` the upper one. */
  value: string
  value2: string
}

export const isDate = (field: Criterion['field']): field is Field<'Data'> | DateCriterion =>
  field.element === 'Data' || field.element === 'Date'

/** What a criterion holds until the user enters something. */
export const blank = () => ({ labels: [], value: '', value2: '' })

export function criterionOf(field_id: string, field: Criterion['field']): Criterion {
  const options = field.element === 'Choice' ? (field.option ?? []).map(labelOf) : []
  return { field_id, field, options, ...blank() }
}

export function criteriaOf({ search = [], field: fields = {} }: RecordListConfig): Criterion[] {
  return search.flatMap(({ field_id }) => {
    const field = fields[field_id]
    return field ? criterionOf(field_id, field) : []
  })
}

function fieldValueOf({
  field,
  labels,
  value,
  value2,
}: Criterion): ListSearch[string]['field_value'] | undefined {
  if (field.element === 'Choice') return labels.length > 0 ? labels : undefined
  if (!value && !value2) return undefined
  if (isDate(field)) return [value, value2 || null]
  return field.element === 'Money' ? [value, value2] : value
}

/** The criterion with what another search has sent for it, if anything. */
export function continued(criterion: Criterion, sent?: ListSearch[string]): Criterion {
  const value = sent?.field_value ?? ''
  if (typeof value === 'string') return { ...criterion, value }
  const [lower, upper] = value.map((bound) => bound ?? '')
  return criterion.field.element === 'Choice'
    ? { ...criterion, labels: value.map((label) => label ?? '') }
    : { ...criterion, value: lower ?? '', value2: upper ?? '' }
}

export function getResult(criteria: readonly Criterion[]): ListSearch | undefined {
  const entries = criteria.flatMap((criterion) => {
    const field_value = fieldValueOf(criterion)
    return field_value
      ? [[criterion.field_id, { field_value, field_type: criterion.field.element }] as const]
      : []
  })
  return entries.length > 0 ? Object.fromEntries(entries) : undefined
}

export function chipText({ field, options, labels, value, value2 }: Criterion): string {
  if (field.element === 'Choice')
    return (field.code ? options.filter((label) => labels.includes(label)) : labels).join(',')
  if (isDate(field)) {
    if (value && value2) return `${value} 至 ${value2}`
    return field.element === 'Date' && field.showsOpenEnd && value ? `${value} 至  - -` : ''
  }
  if (field.element !== 'Money') return value
  if (value && value2) return `${value}-${value2}`
  return value ? `大于${value}` : value2 && `小于${value2}`
}
