// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { APP_VERSION } from '@/shell/settings'

const { name, code } = APP_VERSION

test.each([
  ['android/app/build.gradle', [`versionCode ${code}`, `versionName "${name}"`]],
  [
    'ios/App/App.xcodeproj/project.pbxproj',
    [`CURRENT_PROJECT_VERSION = ${code}`, `MARKETING_VERSION = ${name}`],
  ],
])('%s has the version that the update check goes by', (file, versions) => {
  const text = readFileSync(file, 'utf8')
  const found = text.match(
    /(versionCode|versionName|CURRENT_PROJECT_VERSION =|MARKETING_VERSION =) .+?(?=;?\n)/g,
  )
  expect([...new Set(found)].sort()).toEqual(versions)
})
