import { expect, test } from 'vitest'
import { startApp } from '@/testing'
import { fetchOwnFlows } from './fetchOwnFlows'

test.each([
  // the flows on the first page, the known ones, those that can be new
  ['54321', '', '54321'],
  ['65432', '54321', '6543'],
  ['54310', '54321', '543'],
  ['98765', '4321', '98765'],
  // The oldest come first, but all are there.
  ['1234', '123', '1234'],
  ['12345', '12345', 'unknown'],
])('of the flows %s, with %s known, only %s can be new', async (page, known, left) => {
  const app = await startApp()
  const found = fetchOwnFlows({ company_id: '11', uid: '1' }, Array.from(known)).then(
    (flows) => flows.map(({ id }) => id),
    () => 'unknown',
  )
  const list = Array.from(page, (run_flow_id) => ({ run_flow_id, skip_id: '1' }))
  await app.last().answer({ code: 1, data: { list, page_size: 5 } })
  expect(await found).toEqual(left === 'unknown' ? left : Array.from(left))
})
