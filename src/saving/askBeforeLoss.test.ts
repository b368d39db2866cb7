import { expect, test } from 'vitest'
import { effectScope } from 'vue'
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
