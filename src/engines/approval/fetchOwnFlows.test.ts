import { expect, test } from 'vitest'
import { startApp } from '@/testing'
import { fetchOwnFlows } from './fetchOwnFlows'

test.each([
  // The flows on the first page, and whether the last one must be among them.
  ['54321', true],
  // The oldest come first, but all are there.
  ['1234', true],
  ['12345', false],
])('the flows %s tell which are new: %s', async (page, isTold) => {
  const app = await startApp()
  const found = fetchOwnFlows({ company_id: '11', uid: '1' }).then(
    (flows) => flows.length === page.length,
    () => false,
  )
  const list = Array.from(page, (run_flow_id) => ({ run_flow_id, skip_id: '1' }))
  await app.last().answer({ code: 1, data: { list, page_size: 5 } })
  expect(await found).toBe(isTold)
})
