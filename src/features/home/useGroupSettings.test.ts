import { expect, test } from 'vitest'
import type { MessageGroup } from '@/server'
import { startApp } from '@/testing'
import { useGroupStore } from './groups'
import { useGroupSettings } from './useGroupSettings'

const groupOf = (id: string): MessageGroup => {
  return { id, type: 'notice', name: id, icon: '', is_show: 0, is_rotation: 0 }
}

test.each([
  [true, true],
  [false, true],
  [true, false],
  [false, false],
])('two switches tapped at once stand as the server has taken them: %j and %j', async (...taken) => {
  let settings!: ReturnType<typeof useGroupSettings>
  const app = await startApp(() => (settings = useGroupSettings()))
  const groups = useGroupStore()
  groups.listsData = [groupOf('1'), groupOf('2')]
  for (const group of groups.listsData) settings.toggle(group).catch(() => undefined)
  expect(groups.listsData.map(({ is_show }) => is_show)).toEqual([1, 1])
  for (const [index, isTaken] of taken.entries())
    await app.sent.at(index - 2)?.answer({ code: isTaken ? 1 : 0, msg: '' })
  expect(groups.listsData.map(({ is_show }) => is_show)).toEqual(taken.map(Number))
})
