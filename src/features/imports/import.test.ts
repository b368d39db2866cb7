import { expect, test } from 'vitest'
import { batchesOf } from './batches'
import { newSet, type ImportSet } from './importSet'
import { floorFault, modelingFault, planFault, subItemFault, typeNameFault } from './stepFaults'
import { copyLoads, totalsOf } from './workPlan'

const time = ['2026-06-01', '2026-06-09']
const small = { id: 'a', value: 'A', imgUrl: 'a.png' }
const large = { id: 'b', value: '大户型', imgUrl: '' }
const types = [small, large]
const walls = { id: '1', name: '砌墙', time, exceptTypes: ['b'] }
const subItems = [walls, { id: '2', name: '抹灰', time, exceptTypes: [] }]
const workLoads = new Map([
  ['a 砌墙', '0.1'],
  ['a 抹灰', '0.2'],
  ['b 抹灰', '3'],
])
const template = { templateType: 'main', templateName: '主体', templateItemize: [] }

/** One building, whose only unit has these floors. */
function residence(changes: Partial<ImportSet> = {}, floors = [101, 201]): ImportSet {
  const children = floors.map((first) => ({
    layer: `${Math.floor(first / 100)}楼`,
    children: [
      { room: `${first}室`, typeId: 'a' },
      { room: `${first + 1}室`, typeId: 'b' },
    ],
  }))
  const buildings = [{ position: '第1栋', children: [{ cell: '一单元', children }] }]
  return { ...newSet('residence', template), types, subItems, workLoads, buildings, ...changes }
}

const withFloors = (rooms: { room: string; typeId: string }[][]) => {
  const children = rooms.map((held, index) => ({ layer: `${index + 1}楼`, children: held }))
  return residence({ buildings: [{ position: '第1栋', children: [{ cell: '一单元', children }] }] })
}

const custom = (parts: [value: string, typeId: string][], changes: Partial<ImportSet> = {}): ImportSet => ({
  ...residence(),
  type: 'custom',
  parts: parts.map(([value, typeId], index) => ({ id: String(index), value, typeId })),
  ...changes,
})

test.each<[(set: ImportSet) => string | undefined, ImportSet, string | undefined]>([
  [modelingFault, residence(), undefined],
  [modelingFault, residence({ types: [], buildings: [] }), '请输入【分类名称】\n请添加【楼栋】'],
  [modelingFault, withFloors([]), '请添加【第1栋 - 一单元 - 楼层】'],
  [modelingFault, withFloors([[]]), '请添加【第1栋 - 一单元 - 1楼 - 房间】'],
  [modelingFault, withFloors([[{ room: '', typeId: '' }]]), '请填写【第1栋 - 一单元 - 1楼 - 房间名称】'],
  // The type of the second room has been deleted.
  [modelingFault, residence({ types: [small] }), '请选择【第1栋 - 一单元 - 1楼 - 102室 - 房间类别】'],
  [modelingFault, custom([]), '请填写【部位】'],
  [
    modelingFault,
    custom([
      ['大堂', 'a'],
      ['', ''],
      ['门卫室', ''],
    ]),
    '请填写【部位】',
  ],
  [
    modelingFault,
    custom([
      ['大堂', 'gone'],
      ['', ''],
    ]),
    '请选择【大堂分类】',
  ],
  [
    modelingFault,
    custom([
      ['大堂', 'a'],
      ['大堂', ''],
    ]),
    '部位名称【大堂】不能重复',
  ],
  [subItemFault, residence(), undefined],
  [subItemFault, residence({ subItems: [] }), '请添加【分项】'],
  [subItemFault, residence({ subItems: [{ ...walls, name: '', time: [] }] }), '请填写施工分项名称'],
  [subItemFault, residence({ subItems: [{ ...walls, time: [] }] }), '请填写【砌墙】分项计划施工时间'],
  [subItemFault, residence({ subItems: [walls, walls] }), '分项名称重复，请重新输入'],
  [planFault, residence(), undefined],
  [planFault, residence({ workLoads: new Map([['a 砌墙', '0']]) }), '请填写【A户型-抹灰】分项计划施工工作量'],
  // What is no number would be imported as nothing.
  [
    planFault,
    residence({ workLoads: new Map([['a 砌墙', '1.2.3']]) }),
    '请填写【A户型-砌墙】分项计划施工工作量',
  ],
])('%o says what a step lacks', (check, set, fault) => {
  expect(check(set)).toBe(fault)
})

test('a name that another type has is refused, and its own is not', () => {
  const set = residence()
  expect(typeNameFault(set, 'A')).toBe('户型名称重复，请重新输入')
  expect(typeNameFault(set, 'A', small)).toBeUndefined()
  expect(typeNameFault(custom([]), '')).toBe('分类名称不能为空')
})

test.each([
  [[], '请至少添加一条数据'],
  [[{ room: '', typeId: 'a' }], '室名称不能为空'],
  [[{ room: '101室', typeId: 'gone' }], '请选择户型'],
  [[{ room: '101室', typeId: 'a' }], undefined],
])('the rooms %j of a floor are refused with %s', (rooms, fault) => {
  expect(floorFault(residence(), rooms)).toBe(fault)
})

test('the summary adds up exactly, and without the works that a type has not', () => {
  const totals = (set: ImportSet) => totalsOf(set).map(({ count }) => count)
  // 0.1 + 0.2 for each of two rooms, and 3 for each of two others.
  expect(totals(residence())).toEqual([2, 1, 1, 4, 2, 6.6])
  expect(
    totals(
      custom([
        ['大堂', 'a'],
        ['门卫室', 'a'],
        ['泳池', 'b'],
      ]),
    ),
  ).toEqual([2, 3, 2, 3.6])
})

test('a load is copied to the other types that have the work, and an empty one is not', () => {
  const set = residence({
    workLoads: new Map([
      ['a 砌墙', '5'],
      ['b 抹灰', '3'],
      ['c 抹灰', ''],
    ]),
  })
  set.types = [...types, { id: 'c', value: 'C', imgUrl: '' }]
  copyLoads(set, small, ['b', 'c'])
  expect(Object.fromEntries(set.workLoads)).toEqual({
    'a 砌墙': '5',
    'b 抹灰': '3',
    'c 抹灰': '',
    'c 砌墙': '5',
  })
})

test('each building or part is a batch of its own, with the present names and the planned works', () => {
  const plaster = { name: '抹灰', workload: 3, time }
  const [first, ...others] = batchesOf(residence({}, [301]), 'XM')
  expect(others).toEqual([])
  expect(first).toEqual({
    project_sn: 'XM',
    type: 'residence',
    template_type: 'main',
    area_type_method: [
      { title: 'A', image: 'a.png' },
      { title: '大户型', image: '' },
    ],
    batch: 1,
    data: [
      {
        title: '第1栋',
        children: [
          {
            title: '一单元',
            children: [
              {
                title: '3楼',
                children: [
                  {
                    title: '301室',
                    type: 'A',
                    id: 'a',
                    subItems: [
                      { name: '砌墙', workload: 0.1, time },
                      { name: '抹灰', workload: 0.2, time },
                    ],
                  },
                  { title: '302室', type: '大户型', id: 'b', subItems: [plaster] },
                ],
              },
            ],
          },
        ],
      },
    ],
  })
  expect(
    batchesOf(
      custom([
        ['大堂', 'b'],
        ['泳池', 'b'],
      ]),
      'XM',
    ).map(({ batch, data }) => [batch, data]),
  ).toEqual([
    [1, [{ title: '大堂', type: '大户型', subItems: [plaster] }]],
    [2, [{ title: '泳池', type: '大户型', subItems: [plaster] }]],
  ])
})
