import { expect, test } from 'vitest'
import { settings } from '@/shell'
import { startApp } from '@/testing'
import { appUpdateFn } from '.'

test.each([
  [{ version: '1.3.6', versionCode: '136' }, ''],
  [{ version: '1.3.6', versionCode: 137 }, 'https://files.test/app'],
])('when the last record is %j the address is %j', async (last, url) => {
  const app = await startApp()
  Object.assign(settings(), { versionRecordsUrl: 'https://files.test/versions.json' })
  const update = appUpdateFn()
  await app.last().answer(JSON.stringify([{ version: '1.0.0' }, { ...last, url: 'https://files.test/app' }]))
  expect(await update).toEqual({ url })
})
