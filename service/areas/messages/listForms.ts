// The tabs and filters of each kind of messages.
import type { MessageListForm, MsgMethod } from '@/server/types'

export const options = (...pairs: [string | number, string][]) =>
  pairs.map(([param, text]) => ({ param, text }))
const SEND_TIME = { type: 'time', key: 'send_time', title: '发送时间', value: 0, dataType: '3' } as const

/** Notices have neither tabs nor filters. */
export const LIST_FORMS: Partial<Record<MsgMethod, MessageListForm>> = {
  backlog: {
    tab_type: 'status',
    tab: [
      { text: '待处理', value: 1, emptyUrl: '/static/img/empty/no-backlog.png' },
      { text: '已处理', value: 2 },
      { text: '全部', value: -1 },
    ],
    search: [
      { type: 'search', key: 'title', title: '标题', placeholder: '请输入关键词', value: '' },
      {
        type: 'enum',
        key: 'genre',
        title: '类型',
        value: options([1, '审批'], [2, '抄送'], [3, '成员申请']),
      },
      SEND_TIME,
    ],
  },
  project: {
    tab_type: 'is_read',
    tab: [
      { text: '未读', value: 0 },
      { text: '已读', value: 1 },
    ],
    search: [
      {
        type: 'enum',
        key: 'type',
        title: '类型',
        isSingle: true,
        value: options(['supply', '供货'], ['reply', '整改回复'], ['repair', '补卡']),
      },
      SEND_TIME,
    ],
  },
  report: {
    tab_type: 'is_read',
    tab: [
      { text: '未查阅', value: 0 },
      { text: '已查阅', value: 1 },
    ],
  },
}
