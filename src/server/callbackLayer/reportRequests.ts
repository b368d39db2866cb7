import { callback } from '../bindings'
import type { ConstructionAnalysisData, ReportItem, StatementBlock } from '../types'

interface Issue {
  id: string
}

/** One path answers for three kinds of reports, each with its own page. */
export const reportRequests = {
  fetchReport: callback<Issue, ReportItem[]>('get', '/api/report/info', 'typeRequest', 'isSlow'),
  fetchAnalysis: callback<Issue, ConstructionAnalysisData>('get', '/api/report/info', 'typeRequest', 'isSlow'),
  fetchStatement: callback<Issue, StatementBlock[]>('get', '/api/report/info', 'typeRequest', 'isSlow'),
}
