import { direct } from '../bindings'
import type { ConstructionAnalysisData, ReportItem, StatementBlock } from '../types'

interface Issue {
  id: string
}

/** One path answers for three kinds of reports, each with its own page. */
export const reportRequests = {
  fetchReport: direct<Issue, ReportItem[] | null>('get', '/api/report/info', 'typeRequest'),
  fetchAnalysis: direct<Issue, ConstructionAnalysisData>('get', '/api/report/info', 'typeRequest'),
  fetchStatement: direct<Issue, StatementBlock[] | null>('get', '/api/report/info', 'typeRequest'),
}
