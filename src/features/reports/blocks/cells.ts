import type { ReportDay, ReportRow } from '@/server'

type Cell = ReportRow[string]

/** A cell of a list, as a text; empty for what is none. */
export const textOf = (cell: Cell): string =>
  typeof cell === 'string' || typeof cell === 'number' ? String(cell) : ''

export const dayOf = (cell: Cell): ReportDay | undefined =>
  typeof cell === 'object' && cell && 'day' in cell ? cell : undefined
