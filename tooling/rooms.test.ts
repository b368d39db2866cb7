// @vitest-environment node
import { resolve } from 'node:path'
import { Linter } from 'eslint'
import ts from 'typescript-eslint'
import { expect, test } from 'vitest'
import { rooms } from './rooms.js'

test.each([
  ['features/home/a.ts', "import '@/store'", true],
  ['features/home/pages/a.ts', "import '../components/b'", true],
  ['shell/a.ts', "import type { B } from '@/server'", true],
  ['main.ts', "import '@/features/home/a'", true],
  ['shell/a.ts', "export { b } from '@/server'", false],
  ['features/home/a.ts', "import '../sign-in/b'", false],
  ['widgets/a.ts', "import('@/engines/forms')", false],
  ['features/home/a.ts', "import '../../../service/world'", false],
])('in %s, %s is allowed: %s', (file, code, isAllowed) => {
  const config: Linter.Config = {
    files: ['**/*.ts'],
    languageOptions: { parser: ts.parser },
    plugins: { house: { rules: { rooms } } },
    rules: { 'house/rooms': 'error' },
  }
  const broken = new Linter().verify(code, config, resolve('src', file)).map(({ ruleId }) => ruleId)
  expect(broken).toEqual(isAllowed ? [] : ['house/rooms'])
})
