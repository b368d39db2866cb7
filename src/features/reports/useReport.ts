import { watch } from 'vue'
import { getReportSubTitle } from '@/lib'
import { usePage } from '@/shell'
import { useLoad } from '@/widgets'

type ReportPath =
  'pages/reportForms/index' | 'pages/reportForms/ConstructionAnalysis/index' | 'pages/custom/statement'

/** Opens the report that a message has brought. Once it is in sight, the message counts as read. */
export function useReport<Data>(
  path: ReportPath,
  fetchReport: (issue: { id: string }) => Promise<{ data: Data }>,
  isEmpty?: (data: Data) => boolean,
) {
  const { query, message } = usePage(path)
  const id = query.searchId || query.skip_id || ''
  const report = useLoad(async () => (await fetchReport({ id })).data, isEmpty)

  watch(report.state, (state) => (state === 'ready' || state === 'empty') && message?.infoReadChange?.(), {
    flush: 'post',
  })
  return { name: query.name ?? '', period: getReportSubTitle(query.title), report }
}
