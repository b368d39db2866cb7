import { expect, test } from 'vitest'
import { connectEmbedded, loadBuiltInDetail } from './builtInDetails'

const embedded = () => null
const fetchRecord = (step: string) => Promise.resolve(`record of ${step}`)

test.each([
  ['budgetDetail', { record: 'record of s' }],
  ['projectincome', { r_f_s_id: 's' }],
  ['depositDe', { mainData: {} }],
  [undefined, undefined],
] as const)('the detail of the type %s', async (pageDataType, inputs) => {
  connectEmbedded((type) =>
    Promise.resolve({ default: embedded, ...(type === 'budgetDetail' && { fetchRecord }) }),
  )
  const loaded = await loadBuiltInDetail({ pageDataType, run_flow_step_id: 's' })
  expect(loaded?.inputs).toEqual(inputs)
})
