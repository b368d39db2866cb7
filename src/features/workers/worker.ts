// A worker's form, and what fills it: the list, an identity card, or somebody whom the company knows already.
import { picked, required, typed } from '@/engines/forms/model/fieldParts'
import { getLocalTime, isNumeric, plainNumber } from '@/lib'
import type { FormField, WorkerForm } from '@/server'

const SEXES = ['女', '男', '未知']
const DATES = ['birth', 'work_time', 'leave_time']

const date = { ...picked, element: 'Data', dataType: 'date' } as const
const named = (id: string) => ({ id, field_sign: id })

export const workerFields: FormField[] = [
  { ...typed, ...required, ...named('username'), element: 'slot', title: '姓名', prompt: '请输入或选择' },
  { ...typed, ...required, ...named('phone'), element: 'Textbox', title: '手机号' },
  { ...typed, ...required, ...named('idcard'), element: 'Textbox', title: '身份证号' },
  {
    ...picked,
    ...required,
    ...named('sex'),
    element: 'Choice',
    type: 'single',
    title: '性别',
    option: ['男', '女', '未知'],
  },
  { ...date, ...named('birth'), title: '出生日期' },
  {
    ...typed,
    ...required,
    ...named('daily_wage'),
    element: 'Money',
    title: '日薪',
    unit: '￥',
    thousandth: true,
    rmb: true,
  },
  {
    ...named('labor_team_id'),
    element: 'Textbox',
    title: '班组id',
    status: '1',
    isRequired: 0,
    isHidden: true,
  },
  {
    ...picked,
    ...required,
    ...named('labor_team_name'),
    element: 'Think',
    title: '所属班组',
    target: '4',
    relevance: [
      { id: 'labor_team_name', val: 'team_name' },
      { id: 'labor_team_id', val: 'id' },
    ],
  },
  {
    ...picked,
    ...required,
    ...named('labor_type'),
    element: 'Choice',
    type: 'single',
    title: '工种',
    isDict: true,
    code: 'labor_type',
  },
  { ...date, ...named('work_time'), title: '到岗时间' },
  { ...date, ...named('leave_time'), title: '离岗时间' },
]

export const missingText = ({ id, title }: FormField) =>
  `${id === 'labor_team_name' ? '班组' : title}不可为空`

/** What is known of a worker, by the ids of the form's fields. Empty values are left out, so that they empty no field. */
export function knownValues({ id_card, ...known }: Record<string, unknown>): Record<string, string> {
  const entries = Object.entries({ ...known, ...(id_card ? { idcard: id_card } : {}) }).flatMap(
    ([key, value]) => {
      if ((typeof value !== 'string' && typeof value !== 'number') || value === '') return []
      if (key === 'sex') return [[key, SEXES[Number(value)] ?? String(value)]]
      if (!DATES.includes(key)) return [[key, String(value)]]
      // The servers write 0 where there is no date.
      if (Number(value) === 0) return []
      // In seconds, or written as a date already.
      return [[key, isNumeric(value) ? getLocalTime(value) : String(value)]]
    },
  )
  return Object.fromEntries(entries) as Record<string, string>
}

export function toForm(fields: readonly FormField[]): Omit<WorkerForm, 'project_sn'> {
  const values = Object.fromEntries(fields.map(({ id, value }) => [id, value])) as Omit<
    WorkerForm,
    'project_sn'
  >
  return {
    ...values,
    phone: plainNumber(values.phone),
    idcard: plainNumber(values.idcard),
    sex: SEXES.indexOf(String(values.sex)) as WorkerForm['sex'],
  }
}
