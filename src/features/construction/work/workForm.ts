// The forms of a work: what is entered for a new one, and what a report says.
import { isNumeric, isOn, textOf } from '@/lib'
import type { FormField, SubItem } from '@/server'

const base = (field_sign: string, title: string) => ({
  id: field_sign,
  field_sign,
  title,
  status: 1,
  isRequired: 1,
})

const text = (sign: string, title: string): FormField => ({
  element: 'Textbox',
  prompt: '请输入...',
  ...base(sign, title),
})

const labour = (title: string): FormField => ({
  ...text('acreage', title),
  suffix: '人工',
  baseRules: 'noNegative',
})

const date = (sign: string, title: string): FormField => ({
  element: 'Data',
  dataType: 'date',
  prompt: '请选择...',
  ...base(sign, title),
})

/** Drawn by the page: the further parts. */
const furtherParts: FormField = { element: 'slot', id: 'use_other', field_sign: 'use_other', title: '' }

export const newWorkFields: FormField[] = [
  text('sub_name', '分项名称:'),
  date('plan_start_time', '计划开始时间:'),
  date('plan_finish_time', '计划结束时间:'),
  labour('工程量:'),
  furtherParts,
]

export const reportFields = ({ reporting_time }: SubItem, today: string): FormField[] => [
  text('sub_name', '分项名称：'),
  labour('工程量：'),
  date('plan_start_time', '计划开始时间：'),
  date('plan_finish_time', '计划完成时间：'),
  {
    element: 'Slider',
    ...base('progress_rate', '完成进度：'),
    isRequired: 0,
    suffix: '%',
    customConfig: { min: 0, max: 100, step: 1 },
  },
  furtherParts,
  Object.assign(date('reporting_time', '上报日期：'), {
    start: reporting_time,
    end: today,
    paralanguage: '【上报日期】必须大于上一次填报的日期，且不能大于当前日期',
  }),
]

export type WorkValues = Record<
  'sub_name' | 'acreage' | 'plan_start_time' | 'plan_finish_time' | 'progress_rate' | 'reporting_time',
  string
>

export const valueOf = ({ value }: FormField) => textOf(value)

export function valuesOf(fields: readonly FormField[]): WorkValues {
  const values = fields
    .filter(({ element }) => element !== 'slot')
    .map((field) => [field.field_sign, valueOf(field)])
  return Object.fromEntries(values) as WorkValues
}

export const titleOf = ({ title }: FormField) => title.replace(/[：:]$/, '')

interface WorkFault {
  field: FormField
  message: string
}

function missingFields(fields: readonly FormField[], wording: (verb: string, title: string) => string) {
  return fields
    .filter((field) => isOn(field.isRequired) && !valueOf(field).trim())
    .map((field) => ({ field, message: wording(field.element === 'Data' ? '选择' : '输入', titleOf(field)) }))
}

function wrongAmount(fields: readonly FormField[]): WorkFault | undefined {
  const field = fields.find(({ field_sign, value }) => field_sign === 'acreage' && !isNumeric(value))
  return field && { field, message: `请正确输入【${titleOf(field)}】` }
}

export function newWorkFault(fields: readonly FormField[]): WorkFault | undefined {
  return missingFields(fields, (verb, title) => `请先${verb}${title}`)[0] ?? wrongAmount(fields)
}

/** Of several that are missing, the last is named. */
export function reportFault(fields: readonly FormField[]): WorkFault | undefined {
  return missingFields(fields, (verb, title) => `请${verb}【${title}】`).at(-1) ?? wrongAmount(fields)
}
