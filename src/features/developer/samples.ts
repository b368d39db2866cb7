import type { CardRecord, FilterField } from '@/server'

export const LONG_TEXT = '云杉路综合管廊及附属配套设施工程（二标段）施工总承包项目部'

export const FILTER_FIELDS: FilterField[] = [
  { type: 'search', key: 'keyword', placeholder: '搜索标题' },
  {
    type: 'enum',
    key: 'kind',
    title: '类型',
    value: ['采购', '报销', '合同', LONG_TEXT].map((text, index) => ({ text, param: index })),
  },
  {
    type: 'enum',
    key: 'urgent',
    title: '是否加急',
    isSingle: true,
    value: [
      { text: '加急', param: 1 },
      { text: '普通', param: 0 },
    ],
  },
  { type: 'input', key: 'sender', title: '发起人', placeholder: '请输入姓名' },
  { type: 'time', key: 'sent', title: '发起时间' },
]

const content = [
  { key: '发起人', value: '赵铁柱' },
  { key: '金额', value: '12,800.00', is_warn: true },
  { key: '项目', value: LONG_TEXT, is_row: true, is_hidden: true },
  { key: '发起时间', value: '2026-03-05 09:07:00', valType: 'time', is_row: true },
]

export const CARDS: CardRecord[] = [
  { title: '材料采购申请', is_read: 0, is_urgent: 1, finished: 0, content, send_time: Date.now() },
  { title: LONG_TEXT, finished: 1, status: 2, content, send_time: Date.now() - 7_200_000 },
  { status: 2, genre: 2, content: [{ value: LONG_TEXT, is_row: true, is_green: true }] },
  { title: '没有内容' },
]
