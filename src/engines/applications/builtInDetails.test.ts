import { expect, test } from 'vitest'
import { pageTable } from '../../pages'
import { BUILT_IN_APPLICATIONS } from './builtIn'
import { loadBuiltInDetail } from './builtInDetails'

const part = () => null
const fetchRecord = (step: string) => Promise.resolve(`record of ${step}`)
const fetchDetail = (type: string) =>
  Promise.resolve(type === 'budgetDetail' ? { default: part, fetchRecord } : undefined)

test.each([
  ['budgetDetail', { part, inputs: { isModule: true, run_flow_step_id: 's', record: 'record of s' } }],
  ['projectincome', { part: undefined, inputs: { isModule: true, r_f_id: 'f', r_f_s_id: 's' } }],
  ['depositDe', { part: undefined, inputs: { mainData: {} } }],
  ['constructor', undefined],
  ['', undefined],
  [undefined, undefined],
])('the detail of the type %s', async (pageDataType, detail) => {
  const loaded = await loadBuiltInDetail(fetchDetail, {
    pageDataType,
    run_flow_id: 'f',
    run_flow_step_id: 's',
  })
  expect(loaded && { part: loaded.part, inputs: loaded.inputs }).toEqual(detail)
})

test('every page that the table names exists', () => {
  const pages = new Set(Object.values(pageTable).flatMap(Object.keys))
  const named = BUILT_IN_APPLICATIONS.flatMap(({ path, firstPage, detailsPage, editPage }) => [
    path,
    firstPage,
    detailsPage,
    editPage,
  ])
  expect(named.filter((page) => page && !pages.has(page))).toEqual([])
})
