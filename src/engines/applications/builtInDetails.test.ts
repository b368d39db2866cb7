import { expect, test } from 'vitest'
import { connectParts, loadBuiltInDetail } from './builtInDetails'

const part = () => null
const fetchRecord = (step: string) => Promise.resolve(`record of ${step}`)

test.each([
  ['budgetDetail', { record: 'record of s' }],
  ['projectincome', { r_f_s_id: 's' }],
  ['depositDe', { mainData: {} }],
  [undefined, undefined],
] as const)('the detail of the type %s', async (pageDataType, inputs) => {
  connectParts((type) => Promise.resolve({ default: part, ...(type === 'budgetDetail' && { fetchRecord }) }))
  const loaded = await loadBuiltInDetail({ pageDataType, run_flow_step_id: 's' })
  expect(loaded?.inputs).toEqual(inputs)
})
