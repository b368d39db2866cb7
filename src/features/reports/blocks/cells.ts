import type { ReportDay, ReportRow } from '@/server'

export const dayOf = (cell: ReportRow[string]): ReportDay | undefined =>
  typeof cell === 'object' && cell && 'day' in cell ? cell : undefined
