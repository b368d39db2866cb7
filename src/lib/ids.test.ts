import { expect, test } from 'vitest'
import { uuid } from './ids'

test('ids have the form asked for and do not repeat', () => {
  expect(uuid()).toMatch(/^[\dA-F]{36}$/)
  expect(uuid(0)).toMatch(/^[\dA-F]{8}-[\dA-F]{4}-4[\dA-F]{3}-[89AB][\dA-F]{3}-[\dA-F]{12}$/)
  expect(uuid(500, 0)).toMatch(/[a-z]/)
  expect(uuid(11)).not.toBe(uuid(11))
})
