import { callback, shown } from '../bindings'
import type { ConstructionAnalysisData, ReportItem, StatementBlock } from '../types'

interface Issue {
  id: string
}

/** One path answers for three kinds of reports, each with its own page. */
export const reportRequests = {
  fetchReport: shown(callback<Issue, ReportItem[] | null>('get', '/api/report/info', 'typeRequest')),
  fetchAnalysis: shown(callback<Issue, ConstructionAnalysisData>('get', '/api/report/info', 'typeRequest')),
  fetchStatement: shown(callback<Issue, StatementBlock[] | null>('get', '/api/report/info', 'typeRequest')),
}
