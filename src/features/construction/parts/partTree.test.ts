import { expect, test } from 'vitest'
import type { PartTreeNode } from '@/server'
import {
  buildTree,
  chosenIds,
  countMarks,
  findPart,
  isAllMarked,
  markType,
  neighbourOf,
  toggleMark,
  type Marks,
} from './partTree'

const room = (id: string, area_type = 'A'): PartTreeNode => ({ id, label: id, value: id, area_type })
const branch = (label: string, ...children: PartTreeNode[]) => ({ label, value: label, children })

const tree = buildTree([
  branch('1栋', branch('1楼', room('101'), room('102', 'B'), room('103')), branch('2楼', room('201'))),
  branch('2栋', branch('一层', room('301', 'B'), room('302', ''))),
  branch('3栋'),
])
const named = (label: string) => tree.nodes.find((node) => node.label === label) ?? expect.fail(label)

/** Taps each of these; "+A" and "-A" are taps on the type's chip. */
function tap(...taps: string[]): Marks {
  return taps.reduce<Marks>((marks, name) => {
    if (/^[+-]/.test(name)) return markType(tree, marks, name.slice(1), name.startsWith('+'))
    return toggleMark(marks, named(name))
  }, new Set())
}

test.each<[string, string[], string[], number[]]>([
  ['a part marks its levels', ['101'], ['101'], [1, 1, 1, 0]],
  ['and each level once', ['101', '102'], ['101', '102'], [1, 1, 2, 0]],
  ['a branch alone stands for all its parts', ['1栋'], ['101', '102', '103', '201'], [1, 0, 0, 0]],
  ['and no more once a part in it is marked', ['1栋', '103'], ['103'], [1, 1, 1, 0]],
  ['an unticked part leaves nothing behind', ['101', '101'], [], [0, 0, 0, 0]],
  ['nor does an unticked branch', ['101', '201', '1楼'], ['201'], [1, 1, 1, 0]],
  ['a type, less one part', ['+A', '103'], ['101', '201'], [1, 2, 2, 0]],
  ['a type given up leaves the others', ['+A', '+B', '-A'], ['102', '301'], [2, 2, 2, 0]],
  ['and a ticked part without a type', ['302', '+B', '-B'], ['302'], [1, 1, 1, 0]],
  [
    'and a branch that was ticked as a whole',
    ['+A', '1栋', '1栋', '-A'],
    ['101', '102', '103', '201'],
    [1, 0, 0, 0],
  ],
  ['an empty branch has no parts', ['3栋'], [], [1, 0, 0, 0]],
])('%s', (_name, taps, ids, counts) => {
  const marks = tap(...taps)
  expect(chosenIds(tree, marks)).toEqual(ids)
  expect(countMarks(marks)).toEqual(counts)
})

test('everything is marked once each node is, also one by one', () => {
  const marks = tap('3栋', '+A', '+B', '302')
  expect(isAllMarked(tree, marks)).toBe(true)
  expect(isAllMarked(tree, toggleMark(marks, named('302')))).toBe(false)
  expect(isAllMarked(buildTree([]), new Set())).toBe(false)
})

test('the neighbours of a part turn round under its parent', () => {
  const next = (id: string, step: 1 | -1) => neighbourOf(tree, findPart(tree, id) ?? expect.fail(), step).id
  expect([next('101', 1), next('101', -1), next('103', 1), next('201', 1), next('201', -1)]).toEqual([
    '102',
    '103',
    '101',
    '201',
    '201',
  ])
  expect(findPart(tree, '1楼')).toBeUndefined()
})
