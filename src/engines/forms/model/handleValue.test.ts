import { expect, test } from 'vitest'
import { handleValue } from './handleValue'

test('only the budget amount and the two notes are rewritten, in a copy', () => {
  const fields = [
    { field_sign: 'yusuanjine', value: '12.5', isHidden: true },
    { field_sign: 'shuoming', value: null },
    { field_sign: 'qishu', value: 0 },
  ]
  expect(handleValue(fields)).toEqual([
    { field_sign: 'yusuanjine', value: '12.50', isHidden: false },
    { field_sign: 'shuoming', value: '' },
    { field_sign: 'qishu', value: 0 },
  ])
  expect(fields[0]?.value).toBe('12.5')
})
