import { expect, test } from 'vitest'
import { startApp } from '@/testing'
import { fetchOwnFlows } from './fetchOwnFlows'

test.each([
  // the ids on the newest page, the known ids, the ids above the last known one
  ['54321', '', '54321'],
  ['65432', '54321', '6543'],
  ['54310', '54321', '543'],
  ['98765', '4321', '98765'],
])('of the flows %s, with %s known, only %s can be new', async (page, known, left) => {
  const app = await startApp()
  const flows = fetchOwnFlows({ company_id: '11', uid: '1' }, Array.from(known))
  await app.last().answer({ code: 1, data: { list: Array.from(page, (id) => ({ skip_id: id })) } })
  expect((await flows).map(({ id }) => id).join('')).toBe(left)
})
