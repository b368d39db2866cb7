// The fields of somebody on a project's staff, as they are filled in and as they are read.
import type { IdCard, OrgRole, ProjectMember } from '@/server'
import type { FormRow, RowEntry } from '@/widgets'

const SEXES = ['保密', '男', '女']
const STATUSES = ['', '在职人员', '离职人员']
const TYPES = ['', '正式员工', '临聘员工']

export const newMember = (project_sn: string): ProjectMember => ({
  id: '',
  user_id: '',
  project_sn,
  username: '',
  phone: '',
  role_id: '',
  role_name: '',
  staff_type: 1,
  staff_status: 1,
  level: '',
  sex: 0,
  birth: '',
  idcard: '',
})

export function rowsOf(member: ProjectMember, roles: readonly OrgRole[]): FormRow[] {
  const choice = (param: keyof ProjectMember, title: string, entries: RowEntry[]): FormRow => ({
    title,
    param,
    kwType: 'select',
    data: entries.map((entry) => ({ ...entry, active: entry.value === member[param] ? 1 : 0 })),
  })
  const listed = (names: string[]) => names.map((name, value) => ({ name, value })).filter(({ name }) => name)
  const roleEntries = roles.map(({ id: value, role_name: name }) => ({ name, value }))
  return [
    {
      title: '姓名',
      param: 'username',
      value: member.username,
      placeholder: '请输入姓名',
      rightBtn: '选择',
      required: true,
    },
    {
      title: '联系电话',
      param: 'phone',
      kwType: 'text',
      value: member.phone,
      placeholder: '请输入联系电话',
      inputMode: 'tel',
      required: true,
    },
    { ...choice('role_id', '项目角色', [{ name: '请选择', value: '' }, ...roleEntries]), required: true },
    {
      title: '身份证号码',
      param: 'idcard',
      kwType: 'text',
      value: member.idcard,
      placeholder: '请输入身份证号码',
    },
    choice('sex', '性别', listed(SEXES)),
    { title: '出生日期', param: 'birth', kwType: 'date', dataType: 'date', value: member.birth },
    choice('staff_status', '员工状态', listed(STATUSES)),
    choice('staff_type', '员工类型', listed(TYPES)),
  ]
}

/** What an ID photo told, as far as it could be read. */
export function fromIdCard({ username, sex, birth = '', id_card }: IdCard): Partial<ProjectMember> {
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)$/.exec(birth) ?? []
  return {
    ...(username && { username }),
    ...(sex && { sex: sex === '男' ? 1 : 2 }),
    ...(year && { birth: `${year}-${month ?? ''}-${day ?? ''}` }),
    ...(id_card && { idcard: id_card }),
  }
}

export const textsOf = (member: ProjectMember) => ({
  姓名: member.username,
  电话: member.phone,
  身份证号码: member.idcard,
  性别: SEXES[member.sex],
  出生日期: member.birth,
  角色: member.role_name,
  员工状态: STATUSES[member.staff_status],
  员工类型: TYPES[member.staff_type],
})
