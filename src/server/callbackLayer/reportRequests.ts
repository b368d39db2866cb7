import { callbackRequest, shown } from '../bindings'
import type { ConstructionAnalysisData, ReportItem, StatementBlock } from '../types'

interface Issue {
  id: string
}

/** One path answers for three kinds of reports, each with its own page. */
export const reportRequests = {
  fetchReport: shown(callbackRequest<Issue, ReportItem[] | null>('get', '/api/report/info', 'typeRequest')),
  fetchAnalysis: shown(callbackRequest<Issue, ConstructionAnalysisData>('get', '/api/report/info', 'typeRequest')),
  fetchStatement: shown(callbackRequest<Issue, StatementBlock[] | null>('get', '/api/report/info', 'typeRequest')),
}
