import { expect, test } from 'vitest'
import { isStored, mergeData } from './merging'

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

test.each<[string, [loaded: unknown, own: unknown, present: unknown], boolean]>([
  [
    'of which somebody has changed a field again',
    [
      { a: 1, b: 1 },
      { a: 2, b: 2 },
      { a: '2', b: 3 },
    ],
    false,
  ],
  [
    'beside which others have made changes',
    [
      { a: 1, b: 1 },
      { a: 2, b: 1 },
      { a: 1, b: 3 },
    ],
    false,
  ],
  ['with an id more', [['1'], ['1', '2'], ['1', '2', '3']], true],
  ['with an id less', [['1', '2'], ['1'], ['1']], true],
  ['with a new entry, which has got an id', [[], [{ name: '东' }], [{ id: '5', name: '东' }]], true],
  ['with a number, which was typed in another way', [{ a: '' }, { a: '03' }, { a: 3 }], true],
  ['that has not arrived', [['1'], ['1', '2'], ['1', '3']], false],
])('a save is known again: %s', (_, [loaded, own, present], isThere) =>
  expect(isStored({ loaded, own, present })).toBe(isThere),
)
