import { expect, test } from 'vitest'
import { countLyingBars, fitNames } from './fitNames'

const LONG = '浙江远达钢铁有限公司余杭分公司'
const namesOf = (count: number, name: string | null = LONG) => Array<typeof name>(count).fill(name)

interface Drawn {
  data: string[]
  axisLabel: { rotate?: number; formatter?: (name: string) => string }
}

const below = (data: (string | null)[], width: number, axisLabel?: object) => {
  const { xAxis } = fitNames(
    { xAxis: [{ type: 'category', data, axisLabel }], yAxis: {} },
    { width, letter: 12.5 },
  )
  return (xAxis as [Drawn])[0]
}

test.each([
  ['short names stand upright', below(namesOf(6, '二区'), 368), undefined],
  ['long ones too, on several lines', below(namesOf(6), 368), undefined],
  ['many of them aslant', below(namesOf(12), 368), 45],
  ['as many upright where there is room', below(namesOf(12), 800), undefined],
  ['dates are not broken', below(namesOf(8, '2026-01'), 368), 45],
  ['nor are months', below(namesOf(12, '12月'), 368), 45],
  ['an option may say otherwise', below(namesOf(6), 368, { rotate: 30 }), 30],
])('below upright bars %s', (_, { axisLabel }, rotate) => {
  expect(axisLabel.rotate).toBe(rotate)
})

test('a name is cut where its lines end, and one that the server does not know is left out', () => {
  const { data, axisLabel } = below([LONG, null], 200)
  expect(data).toEqual([LONG, ''])
  expect(axisLabel.formatter?.(LONG)).toBe(LONG)
  expect(below(namesOf(8), 368).axisLabel.formatter?.(LONG)).toBe('浙江远达钢铁有限公司余…')
})

test('a title ends between the corners, and names of series share a line', () => {
  const size = { width: 368, letter: 12.5 }
  const { title, legend } = fitNames(
    { title: { text: LONG }, legend: {}, series: [{ name: LONG }, { name: LONG }] },
    size,
  )
  expect(title).toMatchObject([{ text: LONG, textStyle: { width: 280, overflow: 'truncate' } }])
  expect((legend as Drawn['axisLabel']).formatter?.(LONG)).toBe('浙江远达钢铁…')
})

test('a chart has room for each lying bar, of which stacked ones are one', () => {
  const yAxis = { type: 'category', data: namesOf(5) }
  expect(countLyingBars({ yAxis, series: [{}, {}] })).toBe(10)
  expect(countLyingBars({ yAxis, series: [{ stack: 'a' }, { stack: 'a' }] })).toBe(5)
  expect(countLyingBars({ xAxis: yAxis, yAxis: {}, series: [{}] })).toBe(0)
})
