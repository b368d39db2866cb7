import { useRecordList } from '@/engines/records'
import { timeOf } from '@/lib'
import { repairRequests, type FormField, type ListSearch, type RecordListConfig } from '@/server'

const criterion = (element: 'Textbox' | 'Data', id: string, title: string) =>
  ({ element, id, field_sign: id, title, value: '', status: '1', isHidden: false }) as FormField

/** Other lists of records get their configuration from the server, but this one does not. */
const CONFIG: RecordListConfig = {
  head: {
    field_main_title: '#title#',
    field_vice_title: '#bukashijian# #bukaliyou#',
    field_vice_show: '补卡时间：#bukashijian# 补卡理由：#bukaliyou#',
  },
  search: ['bukaliyou', 'faqirq', 'bukashijian'].map((field_id) => ({ field_id })),
  field: {
    bukaliyou: criterion('Textbox', 'bukaliyou', '补卡理由'),
    faqirq: criterion('Data', 'faqirq', '发起日期'),
    bukashijian: criterion('Data', 'bukashijian', '补卡时间'),
  },
}

const ENDLESS = '9999-12-31'

/** From the first day's beginning to the last one's end, in ms. */
function rangeIn(search: ListSearch, key: string): [number, number] | undefined {
  const days = search[key]?.field_value
  if (!Array.isArray(days)) return undefined
  return [days[0] ? timeOf(days[0]) : 0, timeOf(`${days[1] || ENDLESS} 23:59:59`)]
}

/** The member's own cards, which replace missing or wrong punches. */
export const useRepairList = (ca_id: string) =>
  useRecordList(
    { ca_id },
    {
      missingText: '请选择需要删除的数据',
      // Unlike in other lists, a range of days may have only one end.
      chipText({ field, value, value2 }) {
        if (field.element !== 'Data' || (value && value2)) return undefined
        return value ? `${value} 之后` : `${value2} 之前`
      },
      remove: (ids) => repairRequests.remove({ id: ids.join(',') }),
      async fetchList({ page, link_status, search = {} }) {
        const empty = { list: [], page: 1, last_page: 1 }
        if (link_status === 0) return { data: { config: CONFIG, content: empty } }
        const bukaliyou = search.bukaliyou?.field_value as string | undefined
        const [faqirq, bukashijian] = [rangeIn(search, 'faqirq'), rangeIn(search, 'bukashijian')]
        const { data } = await repairRequests.fetchList({
          page,
          page_size: 10,
          bukaliyou,
          faqirq,
          bukashijian,
        })
        const list = data.list.map((row) => {
          const { shenqingren: fqr } = row
          return { ...row, ca_id, fqr, title: `${fqr}提交的补卡申请` }
        })
        return { data: { content: { ...data, list } } }
      },
    },
  )
