import { expect, test } from 'vitest'
import { loadBuiltInDetail } from './builtInDetails'

const part = () => null
const details = { budgetDetail: () => Promise.resolve({ default: part }) }

test.each([
  ['budgetDetail', { part, inputs: { isModule: true, run_flow_step_id: 's' } }],
  ['depositDe', { part: undefined, inputs: { mainData: {} } }],
  ['constructor', undefined],
  [undefined, undefined],
])('the detail of the type %s', async (pageDataType, detail) => {
  expect(await loadBuiltInDetail(details, { pageDataType, run_flow_step_id: 's' })).toEqual(detail)
})
