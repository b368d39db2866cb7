import { expect, test } from 'vitest'
import { startApp } from '@/testing'
import { askOwnFlows, fetchOwnFlows } from './fetchOwnFlows'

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

test('the save of a new record takes the flows that were asked for ahead, and every later look asks again', async () => {
  const app = await startApp()
  const fetchAlike = askOwnFlows({ company_id: '11', uid: '1' })
  const answer = (...ids: string[]) =>
    app.last().answer({ code: 1, data: { list: ids.map((run_flow_id) => ({ run_flow_id })), page_size: 5 } })
  await answer('1')
  const before = app.sent.length
  expect([(await fetchAlike()).length, app.sent.length]).toEqual([1, before])
  const later = fetchAlike()
  await answer('2', '1')
  expect(await later).toHaveLength(2)
})
