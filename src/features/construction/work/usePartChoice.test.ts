import { expect, test, vi } from 'vitest'
import { MINUTE } from '@/lib'
import { RequestFailure } from '@/server'
import { settle, startApp } from '@/testing'
import { usePartChoice } from './usePartChoice'

test('no deleted part is left out of a save before the user has been told', async () => {
  let choice: ReturnType<typeof usePartChoice> | undefined
  const app = await startApp(() => (choice = usePartChoice('XM1102')))
  if (!choice) throw new Error('The page has not opened')
  const { isSync, toggleAll, sendToParts } = choice
  const answerParts = async (ids: string[]) => {
    const [parts, filters] = app.sent.slice(-2)
    await parts?.answer({ code: 1, data: ids.map((id) => ({ id, label: `${id}室` })) })
    await filters?.answer({ code: 1, data: [] })
  }
  isSync.value = true
  await settle()
  await answerParts(['101', '102', '103'])
  toggleAll(true)

  const send = vi.fn((ids: string[]) =>
    ids.includes('102') ? Promise.reject(new RequestFailure({ code: 0 }, false)) : Promise.resolve(ids),
  )
  const refused = expect(sendToParts('101', send)).rejects.toThrow()
  await settle()
  for (const request of app.sent.slice(-2)) await request.fail()
  await refused
  while (app.dialogs().length > 0) await app.tap('确认')
  // If the parts were asked for once more by themselves, this is the answer.
  await vi.advanceTimersByTimeAsync(MINUTE)
  await answerParts(['101', '103'])

  const saved = sendToParts('101', send)
  await settle()
  await answerParts(['101', '103'])
  expect(app.dialogs()).toEqual([expect.stringContaining('102室')])
  await app.tap('确认')
  expect(await saved).toEqual(['101', '103'])
})
