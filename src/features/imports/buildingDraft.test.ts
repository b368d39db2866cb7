import { expect, test } from 'vitest'
import {
  copyUnits,
  draftFault,
  growUnits,
  newBuildingDraft,
  toBuilding,
  type BuildingDraft,
} from './buildingDraft'

const types = [
  { id: 'a', value: 'A', imgUrl: '' },
  { id: 'b', value: 'B', imgUrl: '' },
]
const unit = { floors: '2', households: '2', typeIds: ['a', 'b'] }
const draftWith = (changes: Partial<BuildingDraft>): BuildingDraft => ({
  name: '3',
  unitCount: '1',
  units: [unit],
  ...changes,
})

test('a draft makes a building with the same households on each floor', () => {
  const building = toBuilding(draftWith({ unitCount: '12', units: Array<typeof unit>(13).fill(unit) }))
  expect(building.position).toBe('第3栋')
  expect(building.children.map(({ cell }) => cell).slice(-3)).toEqual([
    '一十单元',
    '一十一单元',
    '一十二单元',
  ])
  expect(building.children[0]?.children[1]).toEqual({
    layer: '2楼',
    children: [
      { room: '201室', typeId: 'a' },
      { room: '202室', typeId: 'b' },
    ],
  })
})

test.each<[Partial<BuildingDraft>, string | undefined]>([
  [{}, undefined],
  [{ name: ' ' }, '请先填写楼栋名称'],
  [{ name: '1' }, '楼栋名称【第1栋】已存在，请重新输入'],
  [{ unitCount: '' }, '请先填写单元数'],
  [{ unitCount: '0' }, '单元数不可为0'],
  [{ units: [{ ...unit, floors: '0' }] }, '请先选择一单元的总层数'],
  [{ units: [{ ...unit, households: '' }] }, '请先选择一单元的每层户数'],
  [{ unitCount: '2', units: [unit, { ...unit, households: '3' }] }, '请先选择二单元03室的户型数据'],
])('a draft with %j is refused with %s', (changes, fault) => {
  expect(draftFault(draftWith(changes), ['第1栋'])).toBe(fault)
})

test('what lies beyond a smaller count comes back, and a copy has no types that were deleted', () => {
  const draft = newBuildingDraft()
  for (const count of ['12', '1', '13']) {
    draft.unitCount = count
    growUnits(draft)
    if (count === '12') draft.units[11] = unit
  }
  expect(draft.units).toHaveLength(13)
  expect(draft.units[11]).toBe(unit)

  copyUnits(draft, toBuilding(draftWith({})), types.slice(1))
  expect(draft).toEqual({ name: '', unitCount: '1', units: [{ ...unit, typeIds: ['', 'b'] }] })
  copyUnits(draft, undefined, types)
  expect(draft).toEqual(newBuildingDraft())
})
