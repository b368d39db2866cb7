import type { SiteValue } from '@/server'
import type { FormRow } from './formRow'

/** What the page suggests to a "think" row. */
export interface Suggestion {
  title: string
  subtitle?: string
}

export interface InfoField {
  title: string
  param: string
  type: 'input' | 'think' | 'number' | 'select' | 'dist' | 'bringback'
  /** The row writes it, except for "bringback". Of "dist" it holds the province, the city and the district. */
  value?: string | SiteValue
  required?: boolean
  placeholder?: string
  /** The option that is chosen. */
  index?: number
  invoiceType?: { value: string | number; text: string }[]
  thinkData?: Suggestion[]
}

const KINDS = {
  input: 'text',
  think: 'text',
  number: 'text',
  select: 'select',
  dist: 'site_data',
  bringback: 'bringback',
} as const

/** The page's record always holds what its row shows. */
export const writeField = (field: InfoField, changes: Partial<InfoField>) => Object.assign(field, changes)

export function formRowOf({ type, placeholder, index, invoiceType, ...field }: InfoField): FormRow {
  return {
    ...field,
    kwType: KINDS[type],
    placeholder: placeholder || (type === 'bringback' ? '请选择' : '请输入...'),
    inputMode: type === 'number' ? 'decimal' : undefined,
    data: invoiceType?.map(({ text, value }, at) => ({ name: text, value, active: at === index ? 1 : 0 })),
  }
}
