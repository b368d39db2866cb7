import { expect, test } from 'vitest'
import { baseData, mergeData } from './versions'

test.each<[string, [loaded: unknown, own: unknown, present: unknown], unknown]>([
  [
    'fields that others have changed',
    [
      { a: 1, b: 1 },
      { a: 2, b: 1 },
      { a: 1, b: 2 },
    ],
    { a: 2, b: 2 },
  ],
  ['the user’s own where both have changed one', [{ a: 1 }, { a: 2 }, { a: 3 }], { a: 2 }],
  [
    'what both have added to ids, and removed',
    [
      ['1', '2', '3'],
      ['2', '3', '4'],
      ['1', '2', '5'],
    ],
    ['2', '5', '4'],
  ],
  ['nothing that somebody has removed', [['1'], ['1'], []], []],
  [
    'entries with ids, field by field',
    [[{ id: '1', a: 1, b: 1 }], [{ id: '1', a: 2, b: 1 }], [{ id: '0' }, { id: '1', a: 1, b: 2 }]],
    [{ id: '0' }, { id: '1', a: 2, b: 2 }],
  ],
  [
    'lists without ids as a whole',
    [
      [{ t: 1 }, { t: 2 }],
      [{ t: 1 }, { t: 3 }],
      [{ t: 0 }, { t: 2 }],
    ],
    [{ t: 1 }, { t: 3 }],
  ],
  [
    'another thing as a whole',
    [
      { id: '1', a: 1 },
      { id: '2', a: 1 },
      { id: '1', a: 2 },
    ],
    { id: '2', a: 1 },
  ],
])('two people’s changes: %s', (_, [loaded, own, present], merged) =>
  expect(mergeData({ loaded, own, present })).toEqual(merged),
)

test.each<[string, [loaded: unknown, sent: unknown, own: unknown, present: unknown], unknown]>([
  ['takes back what has arrived', [{ a: 1 }, { a: 2 }, { a: 1 }, { a: '2' }], { a: 1 }],
  [
    'still brings what has not',
    [
      { a: 1, b: 1 },
      { a: 2, b: 1 },
      { a: 2, b: 1 },
      { a: 1, b: 3 },
    ],
    { a: 2, b: 3 },
  ],
  ['leaves out an id that is taken back', [['1'], ['1', '2'], ['1'], ['1', '2', '3']], ['1', '3']],
  ['brings back what it had removed', [['1', '2'], ['1'], ['1', '2'], ['1']], ['1', '2']],
  [
    'knows a new entry by the id that it has got',
    [[], [{ at: '9', name: '东' }], [{ at: '9', name: '西' }], [{ id: '5', at: '9', name: '东' }]],
    [{ id: '5', at: '9', name: '西' }],
  ],
])('after a save without an answer, the next one %s', (_, [loaded, sent, own, present], merged) => {
  const keyOf = ({ at }: Record<string, unknown>) => at
  const known = baseData({ loaded, own: sent, present }, keyOf)
  expect(mergeData({ loaded: known, own, present }, keyOf)).toEqual(merged)
})
