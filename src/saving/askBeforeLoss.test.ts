import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { SECOND } from '@/lib'
import { openPaths, pressBack } from '@/shell'
import { settle, startApp } from '@/testing'
import { askBeforeLoss } from './askBeforeLoss'

test('a question about a sheet closes with it, and leaves the page below alone', async () => {
  const sheet = effectScope()
  const app = await startApp(() => sheet.run(() => askBeforeLoss(() => true)))
  pressBack('key')
  await settle()
  expect(app.dialogs()).toHaveLength(1)
  sheet.stop()
  await settle()
  expect([app.dialogs(), openPaths()]).toEqual([[], ['pages/index']])
})

test('a question closes once a save has left nothing to lose on the page, and the next one is a new one', async () => {
  const unsaved = new Set(['form', 'photo'])
  const app = await startApp(() => unsaved.forEach((part) => askBeforeLoss(() => unsaved.has(part))))
  pressBack('arrow')
  for (const part of ['photo', 'form']) {
    await settle()
    expect(app.dialogs()).toHaveLength(1)
    unsaved.delete(part)
    await vi.advanceTimersByTimeAsync(SECOND)
  }
  expect([app.dialogs(), openPaths()]).toEqual([[], ['pages/index']])

  unsaved.add('photo')
  pressBack('arrow')
  await settle()
  await app.tap('确认')
  expect(openPaths()).toEqual(['pages/login/index'])
})
