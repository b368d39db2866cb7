// Turns a notice into form fields, and back. The server has one key for a text or a web address, the form has two fields.
import type { PickedPerson } from '@/engines/people'
import { dateText, isEmpty, isOn, timeOf } from '@/lib'
import type { ContentSource, FormField, NoticeReceiver, NoticeValues } from '@/server'

const [OWN, LINKED]: ContentSource[] = ['自定义内容', '外部链接']

export const isLinked = ({ neironglaiyuan }: NoticeValues) => neironglaiyuan === LINKED

/** Without leading zeros in the time of day, as the other clients write it. */
function presentTime(): string {
  const now = new Date()
  return `${dateText(now)} ${now.getHours()}:${now.getMinutes()}:${now.getSeconds()}`
}

export function noticeFields(): FormField[] {
  const fields = [
    { element: 'Caption', id: 'caption', title: '公告' },
    {
      element: 'Textbox',
      id: 'fqr',
      title: '发起人',
      fromId: 'source_username',
      prompt: '请选择...',
      status: 0,
    },
    {
      element: 'Textbox',
      id: 'faqirq',
      title: '发起日期',
      value: presentTime(),
      prompt: '请选择发起日期',
      status: 0,
    },
    { element: 'Textbox', id: 'gonggaobiaoti', title: '公告标题', isRequired: 1, prompt: '请输入标题' },
    {
      element: 'Choice',
      id: 'gonggaofenlei',
      title: '公告分类',
      type: 'single',
      option: ['新闻', '通知', '待办事项'],
      isRequired: 1,
      prompt: '请选择',
    },
    {
      element: 'Choice',
      id: 'neironglaiyuan',
      title: '内容来源',
      type: 'single',
      option: [OWN, LINKED],
      value: OWN,
    },
    {
      element: 'Textbox',
      id: 'gonggaoneirong',
      title: '公告内容',
      prompt: '请输入http或https开头的地址',
      isHidden: true,
    },
    // The page draws this field itself. The edit log leaves such fields out.
    { element: 'slot', id: 'richText', title: '公告内容' },
    { element: 'Switch', id: 'dingshifasong', title: '定时发送', value: false },
    {
      element: 'Data',
      id: 'fasongshijian',
      title: '发送时间',
      dataType: 'dateTime',
      prompt: '请选择发送时间',
    },
    { element: 'Jieshouren', id: 'jieshouren', title: '接收人', isRequired: 1, value: [] },
    { element: 'Textbox', id: 'fqrid', title: '发起人id', fromId: 'source_user_id', isHidden: true },
  ]
  return fields.map((field) => ({ field_sign: 'no', status: 1, ...field }) as FormField)
}

/**
 * Shows and requires what belongs to the chosen source, and the time of a timed notice. The content that is not shown
 * stays, so that a mistaken choice costs nothing.
 */
export function layOutNotice(fields: readonly FormField[]): void {
  const named = (wanted: string) => fields.find(({ id }) => id === wanted) ?? {}
  const valueOf = (id: string) => (named(id) as Partial<FormField>).value
  const hasAddress = valueOf('neironglaiyuan') === LINKED
  const isTimed = isOn(valueOf('dingshifasong'))
  Object.assign(named('gonggaoneirong'), { isHidden: !hasAddress, isRequired: hasAddress })
  Object.assign(named('richText'), { isHidden: hasAddress, isRequired: !hasAddress })
  Object.assign(
    named('fasongshijian'),
    { isHidden: !isTimed, isRequired: isTimed },
    !isTimed && { value: '' },
  )
}

/** A picked person, named in both ways that the clients read. */
export const asReceiver = ({ pObj, ...person }: PickedPerson): NoticeReceiver => ({
  ...person,
  workNo: person.user_id,
  userName: person.username,
})

/** Some clients name a receiver in one way only. */
const namedBothWays = (person: NoticeReceiver): NoticeReceiver => ({
  ...person,
  user_id: person.user_id ?? person.workNo,
  username: person.username ?? person.userName,
})

export const receiversOf = ({ jieshouren }: NoticeValues) => (jieshouren ?? []).map(namedBothWays)

export function formValuesOf(notice: NoticeValues): Record<string, unknown> {
  const { gonggaoneirong, ...values } = notice
  const contentKey = isLinked(notice) ? 'gonggaoneirong' : 'richText'
  return { ...values, jieshouren: receiversOf(notice), [contentKey]: gonggaoneirong }
}

/** A text that begins with "http" need not be an address. */
export function isWebPage(content: string): boolean {
  if (!/^https?:\/\/[^\s<]+$/i.test(content)) return false
  try {
    return Boolean(new URL(content))
  } catch {
    return false
  }
}

/** The sending time has passed, so a save would send the notice to everybody at once. */
export const isOverdue = ({ dingshifasong, fasongshijian = '' }: NoticeValues) =>
  isOn(dingshifasong) && timeOf(fasongshijian) <= Date.now()

/** The notice has only what is filled in, and the content that belongs to the chosen source. */
export function noticeOf(fields: readonly FormField[]): NoticeValues {
  const filled = fields.filter(({ value }) => !isEmpty(value)).map(({ id, value }) => [id, value] as const)
  const { richText, gonggaoneirong, ...values } = Object.fromEntries(filled)
  const content = isLinked(values) ? gonggaoneirong : richText
  return {
    ...values,
    ...(isOn(values.dingshifasong) && { dingshifasong: true }),
    gonggaoneirong: content as string,
  }
}
