import { expect, test } from 'vitest'
import type { SiteValue } from '@/server'
import { getList } from './divisions'
import { chooseEntry, chosenNames, hotCity, returnToLevel, selectHot, startPick } from './regionPick'
import type { RegionPick } from './regionPick'

const entries = (...path: string[]) =>
  getList(path).flatMap(({ letter, data }) => data.map((entry) => ({ ...entry, letter })))

function choose(start: RegionPick, ...names: string[]): RegionPick {
  return names.reduce((pick, wanted) => {
    const entry = pick.list.flatMap(({ data }) => data).find(({ name }) => name === wanted)
    if (!entry) throw new Error(`${wanted} is not offered`)
    return chooseEntry(pick, entry)
  }, start)
}

const ZHEJIANG = { name: '浙江省', code: '330000' }
const HANGZHOU = { name: '杭州市', code: '330100' }
const STORED: SiteValue = [ZHEJIANG, HANGZHOU, { name: '余杭区', code: '330110' }, '云杉路88号']

test('the tables are complete, and no code repeats', () => {
  const cities = entries().flatMap(({ code }) => entries(code).map((city) => [code, city.code]))
  const codes = [...entries(), ...cities.flatMap((path) => entries(...path))].map(({ code }) => code)
  codes.push(...cities.map(([, code = '']) => code))
  expect([entries().length, cities.length, new Set(codes).size]).toEqual([34, 395, codes.length])
})

test.each([
  [[], 'C', '500000', '重庆市'],
  [['110000'], 'B', '110100', '北京城区'],
  [['460000'], 'B', '469025', '白沙黎族自治县'],
  [['810000'], 'B', '810013', '北区'],
  [['140000'], 'Z', '140400', '长治市'],
  [['440000', '441900'], 'F', '441900063', '凤岗镇'],
  [['650000', '659002'], 'A', '659002115', '阿拉尔农场'],
])('under %j and %s stands %s %s', (path, letter, code, name) => {
  expect(entries(...path)).toContainEqual({ letter, code, name })
})

test.each<[string, SiteValue, number, string[]]>([
  ['nothing', ['', '', '', ''], 0, ['', '', '']],
  ['a whole site', STORED, 2, ['浙江省', '杭州市', '余杭区']],
  ['a province without cities', [{ name: '台湾省', code: '710000' }, HANGZHOU], 0, ['台湾省', '', '']],
  ['a city of another province', [ZHEJIANG, { name: '苏州市', code: '320500' }], 1, ['浙江省', '', '']],
])('opened with %s, there is something to choose', (_case, information, level, names) => {
  const pick = startPick(information)
  expect([pick.level, chosenNames(pick), pick.list.length > 0]).toEqual([level, names, true])
})

test.each<[SiteValue, string[], unknown[]]>([
  [['', '', '', '门牌'], ['台湾省'], [{ name: '台湾省', code: '710000' }, '', '', '门牌']],
  [
    [],
    ['香港特别行政区', '北区'],
    [
      { name: '香港特别行政区', code: '810000' },
      { name: '北区', code: '810013' },
    ],
  ],
  // The stored province is unknown, so the pick starts there, above levels that are still filled.
  [
    [{ name: '旧省', code: '990000' }, ...STORED.slice(1)],
    ['台湾省'],
    [{ name: '台湾省', code: '710000' }, {}, {}, '云杉路88号'],
  ],
])('from %j, choosing %j completes the pick', (information, names, answer) => {
  expect(choose(startPick(information), ...names)).toMatchObject({ list: [], localData: answer })
})

test('a hot city answers under its own names and keeps the detail address', () => {
  const pick = hotCity.slice(0, 1).reduce(selectHot, startPick(STORED))
  expect(choose(pick, '海淀区').localData).toEqual([
    { name: '北京', code: '110000' },
    { name: '北京市', code: '110100' },
    { name: '海淀区', code: '110108' },
    '云杉路88号',
  ])
})

test('a tab clears what is below it, and the city tab needs a province', () => {
  const atProvince = returnToLevel(startPick(STORED), 0)
  expect(chosenNames(atProvince)).toEqual(['浙江省', '', ''])
  expect(chosenNames(choose(returnToLevel(atProvince, 1), '宁波市'))).toEqual(['浙江省', '宁波市', ''])
  expect(returnToLevel(startPick([]), 1).level).toBe(0)
})
