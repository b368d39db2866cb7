// The records behind a figure.
import type { ProjectListRow, ProjectRows } from '@/server/types'
import { paged, text, texts, type Answers, type Call } from '../../call.ts'
import { filesWith } from '../records/savedRecords.ts'
import { pick, type Deed, type Entry, type Side } from './books.ts'
import { ledgerOf } from './figures.ts'
import { behindTabs } from './rights.ts'

const PARTNER_SIGNS = { 材料: 'gongyingshang', 劳务: 'banzumingcheng', 分包: 'fenbaoshang' } as const

/** A record's values, and its partner under the name that such partners have. */
export function rowOf({ record: { id, ca_id, main, reply }, side, partner }: Entry): ProjectListRow {
  return {
    ...main,
    ...(side && partner && { [PARTNER_SIGNS[side]]: partner }),
    ...(reply && { data_id: id }),
    id,
    ca_id,
  }
}

/** Those in which the keyword stands. */
export function searchRows(call: Call, rows: ProjectListRow[]): ProjectListRow[] {
  const keyword = text(call, 'keyword')
  const holds = (value: unknown) => typeof value === 'string' && value.includes(keyword)
  return rows.filter((row) => Object.values(row).some(holds))
}

const foundRows = (call: Call, entries: Entry[]) => searchRows(call, entries.map(rowOf))

function onePage(call: Call, rows: ProjectListRow[]): { data: ProjectRows } {
  const { list } = paged(call, rows)
  return { data: { list, total: rows.length } }
}

export const recordList =
  (deed: Deed, side?: Side) =>
  (call: Call): { data: ProjectRows } =>
    onePage(call, foundRows(call, pick(ledgerOf(call).books, deed, side)))

/** What a round of the site has found. One that names no kind is about safety. */
export const isQuality = ({ record }: Entry) => record.main.leixing === '质量'

const findings = (wantsQuality: boolean) => (call: Call) => {
  const entries = pick(ledgerOf(call).books, 'finding').filter((entry) => isQuality(entry) === wantsQuality)
  const rows = foundRows(call, entries).map((row) => ({ ...row, wentimiaoshu: row.wenti }))
  return onePage(call, rows)
}

export const listAnswers: Answers = {
  ...behindTabs(['survey'], {
    'GET /api/project_overview/safety': findings(false),
    'GET /api/project_overview/quality': findings(true),
    'GET /api/project_overview/complain': recordList('complaint'),
    'GET /api/project_overview/reward': recordList('reward'),

    // Few enough to come all together.
    'GET /api/project_overview/start': (call) => ({
      data: foundRows(call, pick(ledgerOf(call).books, 'start')) satisfies ProjectRows,
    }),

    'GET /api/project_overview/datum'(call) {
      const kinds = call.fields.ziliaoleixing === undefined ? undefined : texts(call, 'ziliaoleixing')
      const rows = foundRows(call, pick(ledgerOf(call).books, 'document'))
        .filter(({ ziliaoleixing }) => !kinds || kinds.includes(String(ziliaoleixing)))
        .map((row) => ({ ...row, yijiaowenjian: filesWith(call.world, row.yijiaowenjian) }))
      return onePage(call, rows)
    },
  }),

  ...behindTabs(['contract', 'survey'], { 'GET /api/project_operate/detail': recordList('visa') }),
}
