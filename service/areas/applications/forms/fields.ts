// Short ways to write a form's definition.
import type {
  AppType,
  Field,
  FieldKind,
  FillRule,
  FormDefinition,
  FormField,
  RecordListConfig,
} from '@/server/types'
import type { JobName } from '../../../people.ts'

export interface NodeDefinition {
  node_id: string
  step_name: string
  step_type: 'approver' | 'notifier'
  act_type?: 'and' | 'or'
  /** Its people are the members with these jobs. */
  jobs?: JobName[]
  /** The submitter picks its people. Those of `jobs` are then only proposed. */
  isChosen?: true
  /** The route passes it only from this amount on. */
  from?: [field_sign: string, amount: number]
}

export interface ServedForm extends FormDefinition {
  app_type: AppType
  head: RecordListConfig['head']
  /** The `field_sign`s that its list is searched by. */
  searchedBy: string[]
  /** The `field_sign`s of a first and a last day. */
  period?: [first: string, last: string]
  /** The nodes after the start. */
  flow: NodeDefinition[]
  /** The `field_sign`s that an approver may change. */
  approversEdit?: string[]
  needsOpinion?: true
  /** The application's own part shows all of it to an approver, who gets no fields beside that. */
  isShownByPart?: true
  /** Each record holds all that there is of what this `field_sign` names, as a budget does of its project. */
  wholeOf?: string
  /** Its records take a reply. */
  reply_title?: string
  /** Its records also open by a link, without an account. */
  isForOutsiders?: true
}

const PICKED: FieldKind[] = ['Choice', 'Data', 'Association', 'Affiliated', 'Bringback', 'Think']

export const idOf = (field_sign: string) => `f_${field_sign}`

export function field<Kind extends FieldKind>(
  element: Kind,
  field_sign: string,
  title: string,
  own: Partial<Field<Kind>> = {},
): FormField {
  const prompt = PICKED.includes(element) ? '请选择...' : '请输入...'
  const common = { id: idOf(field_sign), prompt, value: '', status: '1', isRequired: '0', isHidden: false }
  return { element, field_sign, title, ...common, ...own } as FormField
}

export const required = { isRequired: 1 }
export const readOnly = { status: '0' }
export const hidden = { isHidden: true }
export const yuan = { unit: '￥', thousandth: true }

export const single = (option: string[]) => ({ type: 'single', option }) as const
export const dictionary = (code: string) => ({ type: 'single', isDict: true, code }) as const
export const table = (subheading: string, header: FormField[]) => ({
  listData: { header, rowData: [], subheading },
})

/** Fills the field of that sign from the picked record's `val`. */
export const fills = (field_sign: string, tit: string, val = field_sign): FillRule => ({
  id: idOf(field_sign),
  val,
  tit,
})

/** Who started a record, and when. */
export const starterFields = [
  field('Textbox', 'fqr', '发起人', { ...hidden, fromId: 'source_username' }),
  field('Data', 'faqirq', '发起日期', { ...hidden, dataType: 'date', defaultTime: true }),
]

export function projectFields(
  own: Partial<Field<'Bringback'>> = {},
  numberId = idOf('project_sn'),
): FormField[] {
  const relevance = [
    fills('source_prj_name', '项目名称', 'xiangmumingcheng'),
    { id: numberId, val: 'project_sn', tit: '项目编号' },
  ]
  return [
    field('Bringback', 'source_prj_name', '项目名称', {
      ...required,
      target: 'project_data',
      fromId: 'source_prj_name',
      relevance,
      ...own,
    }),
    field('Textbox', 'project_sn', '项目编号', { ...hidden, id: numberId, fromId: 'source_prj_code' }),
  ]
}

export function approvers(node_id: string, step_name: string, own: Partial<NodeDefinition>): NodeDefinition {
  return { node_id, step_name, step_type: 'approver', ...own }
}

export function readers(node_id: string, jobs: JobName[]): NodeDefinition {
  return { node_id, step_name: '抄送', step_type: 'notifier', jobs, isChosen: true }
}

/** A card's lines, from `{ field_sign: label }`. */
export function lines(labels: Record<string, string>) {
  const signs = Object.keys(labels)
  return {
    field_vice_title: signs.map((sign) => `#${sign}#`).join(' '),
    field_vice_show: signs.map((sign) => `${labels[sign] ?? ''}：#${sign}#`).join(' '),
  }
}
