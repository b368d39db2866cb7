// The fields by which projects are found, and what the server gets of them.
import { dateText } from '@/lib'
import type { FilterField, ProjectFilter, TimeFilterValue } from '@/server'
import type { Filter } from '@/widgets'

const dayOf = (time: number | '') => (time === '' ? undefined : dateText(time))

function rangeText({ start_date, end_date }: TimeFilterValue): string {
  const [start, end] = [dayOf(start_date), dayOf(end_date)]
  return start ? `${start} 至 ${end ?? '今'}` : `至 ${end ?? ''}`
}

export const FILTER_FIELDS: readonly FilterField[] = [
  { type: 'enum', key: 'jianzhuleixing', title: '建筑类型', value: [] },
  { type: 'input', key: 'jianshedanwei', title: '建设单位', placeholder: '请输入...' },
  { type: 'input', key: 'xiangmuguishu', title: '项目归属', placeholder: '请输入...' },
  { type: 'input', key: 'project_name', title: '项目名称', placeholder: '请输入项目名称...' },
  { type: 'time', key: 'send_time', title: '签订日期', select: true, rangeText },
]

/** Puts the server's building types into the fields. Chosen types stay chosen. */
export function withBuildingTypes(
  fields: readonly FilterField[],
  types: readonly { dict_label: string }[],
): FilterField[] {
  return fields.map((field) => {
    if (field.type !== 'enum') return field
    const chosen = field.value.filter(({ isSelect }) => isSelect).map(({ param }) => param)
    const value = types.map(({ dict_label: text }) => ({
      param: text,
      text,
      isSelect: chosen.includes(text),
    }))
    return { ...field, value }
  })
}

export function projectFilter(
  finish: ProjectFilter['finish'],
  { send_time, ...conditions }: Filter,
): ProjectFilter {
  const { start_date = '', end_date = '' } = (send_time as TimeFilterValue | undefined) ?? {}
  const range = { start_time: dayOf(start_date), end_time: dayOf(end_date) }
  return { finish, ...(conditions as Partial<ProjectFilter>), ...range }
}
