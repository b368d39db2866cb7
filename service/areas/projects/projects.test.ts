// @vitest-environment node
import { expect, test } from 'vitest'
import type { PartnerTotals } from '@/server/types'
import { decimalMath, toFixedCopy } from '../../../src/lib/decimal.ts'
import { createService } from '../../app.ts'
import { createWorld } from '../../createWorld.ts'
import { CHENGJIANG, DEMO_PEOPLE, PROJECT_ROLES } from '../../people.ts'
import { issueToken } from '../accounts/signIn.ts'
import { addRecord, contract } from '../records/seed.ts'

type Row = Record<string, string>
type Answer = Record<string, unknown>

const { master, foreman, projectHead, ganger, otherMaster } = DEMO_PEOPLE

/**
 * Each call builds a world of its own, so records and rights that one test adds cannot change the
 * figures of another.
 */
function startService() {
  const world = createWorld()
  const service = createService(world)

  // Goes through the service with a real token, so sign-in and rights are tested too. A
  // `project_sn` in the query replaces the default one. Strings are sent as they are, because JSON
  // would put quotes round them; a list of numbers travels as `["HT-1"]`.
  async function ask(person: { id: string }, path: string, query: object = {}) {
    const fields = Object.entries({ project_sn: 'XM1101', ...query }).map(([key, value]) => [
      key,
      typeof value === 'string' ? value : JSON.stringify(value),
    ])
    const address = `/service/api/api/${path}?${new URLSearchParams(fields).toString()}`
    const headers = { token: issueToken(world, person.id).token }
    // Only the body is handed back. Tests tell a refusal by its `code` of 0, not by the status of
    // the response.
    return (await (await service.request(address, { headers })).json()) as { code: number; data: unknown }
  }
  const dataOf = async (path: string, query?: object) => (await ask(master, path, query)).data as Answer

  /** Of all pages. */
  async function rowsOf(path: string, query: object = {}) {
    const rows: Row[] = []
    // `last` is 1 until the first answer names the real last page, so at least one page is
    // fetched. An answer that is a bare array has no `last_page` and ends the loop after one
    // round.
    for (let page = 1, last = 1; page <= last; page++) {
      const data = await dataOf(path, { page, page_size: 1000, keyword: '', ...query })
      rows.push(...((Array.isArray(data) ? data : (data.list ?? data.data)) as Row[]))
      last = Number(data.last_page ?? 1)
    }
    return rows
  }
  return { world, ask, dataOf, rowsOf }
}

/**
 * Adds as decimals and returns text, so that the result can be compared exactly with the figures
 * of the service, without the rounding errors of floating point.
 */
const sumOf = (rows: Row[], key: string) => toFixedCopy(decimalMath.sum(rows.map((row) => row[key])))

const at = (data: unknown, path: string) =>
  path.split('.').reduce<unknown>((held, key) => (held as Answer)[key], data)

// Each row names a page, the path of a figure in its data, the list behind that figure, and the
// key to add up in the list.
test.each([
  ['project_operate/index', 'data.visa_money', 'project_operate/detail', 'shenqingjine'],
  ['project_operate/index', 'data.finish_output', 'project_operate/production', 'querenchanzhi'],
  ['material/index', 'material', 'material/lists', 'hetongjine'],
  ['material/index', 'supplement', 'material/supplementLists', 'buchongjine'],
  ['material/index', 'sporadic', 'material/sporadicLists', 'jineheji'],
  ['labor/index', 'labour', 'labor/lists', 'hetongjine'],
  ['labor/index', 'sporadic', 'labor/sporadicLists', 'jineheji'],
  ['labor_sub/index', 'total_data.old_contract_money', 'labor_sub/lists', 'hetongjine'],
  ['invoice/index', 'list.output.money', 'invoice/output', 'fapiaojine'],
])('%s: the list behind %s adds up to it', async (path, figure, listPath, key) => {
  const { dataOf, rowsOf } = startService()
  const amount = at(await dataOf(path), figure)
  // Without this an empty list and a figure of zero would agree and the test would prove nothing.
  expect(Number(amount)).toBeGreaterThan(0)
  expect(sumOf(await rowsOf(listPath), key)).toBe(amount)
})

test.each([
  [
    'material',
    'supplier',
    { ht: 'hetongjine', rk: 'rukujine', js: 'jiesuanjine', yf: 'fukuanjine', sp: 'shoupiaojine' },
  ],
  [
    'labor',
    'banzu',
    { ht: 'hetongjine', hl: 'heliangjine', js: 'jiesuanjine', yf: 'fukuanjine', sp: 'shoupiaojine' },
  ],
  [
    'labor_sub',
    'fenbaoshang',
    { ht: 'hetongjine', cz: 'output', js: 'jiesuanjine', yf: 'fukuanjine', sp: 'shoupiaojine' },
  ],
] as const)("%s: each partner's amounts are those of their records", async (root, name, types) => {
  const { dataOf, rowsOf } = startService()
  // The key to add up in the records, which often differs from the key in the totals: stock is
  // `rukujine` for the partner but `bencirukujine` on each record.
  const shown = {
    ht: 'hetongjine',
    rk: 'bencirukujine',
    hl: 'benciwanchengjine',
    cz: 'querenchanzhi',
    js: 'shendingjine',
    yf: 'fukuanjine',
    sp: 'jine',
  }
  for (const partner of (await dataOf(`${root}/info`)) as unknown as PartnerTotals[])
    for (const [type, key] of Object.entries(types)) {
      // Invoices are found by contract number rather than by partner, so `sp` has to send the
      // numbers that the totals gave; without them the list would be empty.
      const query = {
        type,
        [name]: partner[name],
        ...(type === 'sp' && { hetongbianhao: partner.hetongbianhao }),
      }
      const rows = await rowsOf(`${root}/through`, query)
      // Name and type stand on both sides only so that a failure shows which partner and which
      // amount disagree.
      expect([partner[name], type, sumOf(rows, shown[type as keyof typeof shown])]).toEqual([
        partner[name],
        type,
        partner[key],
      ])
    }
})

test('the counts of the survey, the cards, the totals and the overview agree', async () => {
  const { dataOf, rowsOf } = startService()
  const survey = await dataOf('project_overview/index')
  // `Promise.all` keeps the order of the paths, and the figures of the survey below must be listed
  // in that same order.
  const counts = await Promise.all(
    ['overview/datum', 'overview/reward', 'overview/start', 'operate/detail'].map(
      async (path) => (await rowsOf(`project_${path}`)).length,
    ),
  )
  expect(counts).toEqual([survey.project_datum, survey.reward_num, survey.start_num, survey.project_visa])
  const safety = await rowsOf('project_overview/safety')
  // Rows without a `data_id` are counted before the slash: two rows with one out of five give
  // `3/5`.
  expect(survey.project_safety).toBe(`${safety.filter(({ data_id }) => !data_id).length}/${safety.length}`)

  const pages = []
  // The total that comes with the first page covers all pages, so the cards of all three are
  // needed to reach it.
  for (const page of [1, 2, 3]) pages.push(await dataOf('project_catalog/list', { finish: 0, page }))
  const cards = pages.flatMap((data) => at(data, 'content.list') as Row[])
  const { data: operation } = await dataOf('project_operate/index')
  // The first card is compared with the operation page of the default project, so XM1101 has to
  // head the list.
  expect([
    sumOf(cards, 'hetongzongjine'),
    sumOf(cards, 'leijiwanchengchanzhi'),
    cards[0]?.hetongzongjine,
  ]).toEqual([
    at(pages[0], 'total.total_contract'),
    at(pages[0], 'total.total_finish'),
    (operation as Answer).total_contract_money,
  ])
  const year = { finish: 0, type: '', year: '2024' }
  expect(at(await dataOf('project_catalog/contract', year), 'pie.total')).toBe(
    at(pages[0], 'total.total_contract'),
  )
})

test('a contract counts once it has been approved, and only in its own company', async () => {
  const { world, dataOf, ask } = startService()
  const signed = async () => Number((await dataOf('material/index')).material)
  const before = await signed()
  // The same contract is added three times: unapproved, approved, and approved in another company.
  // Only the second may count; if another one slipped in, the sum would rise by 2000.20 instead of
  // 1000.10.
  const story = { ...contract('水泥采购', 'HT-1', '1000.10'), by: master.id }
  addRecord(world, story)
  expect(await signed()).toBe(before)
  addRecord(world, { ...story, passes: Infinity })
  addRecord(world, { ...story, by: otherMaster.id, companyId: CHENGJIANG, passes: Infinity })
  expect(await signed()).toBe(decimalMath.add(before, '1000.10'))
  // XM1101 is not a project of this person's company, so even a master gets no figures for it.
  expect((await ask(otherMaster, 'material/index')).code).toBe(0)
})

test('a shipment that was taken into stock counts for its project, with all its rows', async () => {
  const { world, dataOf, rowsOf } = startService()
  const stored = async () => Number(at(await dataOf('material/index'), 'total_data.storage_money'))
  const before = await stored()
  // Two rows make 44175.00 + 0.10 = 44175.10; reading only the first would lose the 0.10.
  const rows = ['44175.00', '0.10'].map((rukujine) => ({
    cailiaomingcheng: 'C30',
    rukushuliang: '95',
    rukujine,
  }))
  const main = { gongyingshang: '恒远商品混凝土' }
  // No `passes` are given, unlike for the contract above, and the shipment is still expected to
  // count.
  addRecord(world, { app_name: '入库登记', by: master.id, main, tables: { rukumingxi: rows } })
  expect(await stored()).toBe(decimalMath.add(before, '44175.10'))
  const through = await rowsOf('material/through', { type: 'rk', supplier: main.gongyingshang })
  // An array has to match in length too, so this supplier must have no other stock record in the
  // seeded data.
  expect(through).toMatchObject([{ bencirukujine: '44175.10' }])
})

test('a tab that is not granted is not answered either', async () => {
  const { world, ask } = startService()
  // A reference into the live world, not a copy: what is pushed to it below takes effect on the
  // next call.
  const fund = world.projectAuthorities[0]?.tab.find(({ authority_type }) => authority_type === 'fund')
  const tabs = []
  for (const person of [projectHead, foreman, ganger]) {
    const grants = (await ask(person, 'project_authority/tab')).data as { key: string }[]
    const codes = await Promise.all(
      ['project_overview/index', 'project_fund/index', 'labor/index'].map(
        async (path) => (await ask(person, path)).code,
      ),
    )
    tabs.push([grants.length, codes.join('')])
  }
  // The digits follow the order survey, fund, labor. The foreman's two grants are survey and
  // labor, hence `101`.
  expect(tabs).toEqual([
    [8, '111'],
    [2, '101'],
    [0, '000'],
  ])
  // The foreman is a builder on this project's staff, and on no other's.
  fund?.visible_project.push({ [PROJECT_ROLES.施工员]: '施工员' })
  const codes = ['XM1101', 'XM1102'].map(
    async (project_sn) => (await ask(foreman, 'project_fund/index', { project_sn })).code,
  )
  expect(await Promise.all(codes)).toEqual([1, 0])
})
