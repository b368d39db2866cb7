// What is planned for each house type or class, and the labour that follows for the rooms or parts.
import { decimalMath } from '@/lib'
import type { ImportedWork } from '@/server'
import { loadKey, roomsOf, type ClassifiedEntry, type ImportSet, type Typed } from './importSet'

/** Each type with the works that apply to it. */
export function planOf({ types, subItems }: ImportSet) {
  return types.map((type) => ({
    type,
    subItems: subItems.filter(({ exceptTypes }) => !exceptTypes.includes(type.id)),
  }))
}

/** Copies the loads of one type to others, for the works that apply to both. */
export function copyLoads(set: ImportSet, from: ClassifiedEntry, typeIds: readonly string[]): void {
  for (const { type, subItems } of planOf(set)) {
    if (!typeIds.includes(type.id)) continue
    for (const item of subItems) {
      const load = item.exceptTypes.includes(from.id) ? '' : set.workLoads.get(loadKey(from, item))
      if (load) set.workLoads.set(loadKey(type, item), load)
    }
  }
}

/** What is no number counts as 0. */
export function sumLoads(loads: Iterable<number | string | undefined>): number {
  let sum = 0
  for (const load of loads) sum = decimalMath.add(sum, load) || sum
  return sum
}

/** The planned works of a room or part, and the labour of many. */
export function weigh(set: ImportSet) {
  const works = new Map<string, ImportedWork[]>()
  const loads = new Map<string, number>()
  for (const { type, subItems } of planOf(set)) {
    const planned = subItems.map((item) => {
      const workload = Number(set.workLoads.get(loadKey(type, item))) || 0
      return { name: item.name, workload, time: item.time }
    })
    works.set(type.id, planned)
    loads.set(type.id, sumLoads(planned.map(({ workload }) => workload)))
  }

  /** The places are first counted by type, since adding up thousands of exact decimals would take seconds on a phone. */
  function loadOf(places: readonly Typed[]): number {
    const counts = new Map<string, number>()
    for (const { typeId } of places) counts.set(typeId, (counts.get(typeId) ?? 0) + 1)
    return sumLoads([...counts].map(([typeId, count]) => decimalMath.mul(loads.get(typeId), count)))
  }

  return { worksOf: ({ typeId }: Typed) => works.get(typeId) ?? [], loadOf }
}

/** The figures above the summary. */
export function totalsOf(set: ImportSet): { name: string; count: number; unit: string }[] {
  const { types, buildings, parts, subItems } = set
  const { loadOf } = weigh(set)
  if (set.type === 'custom')
    return [
      { name: '分类', count: types.length, unit: '个' },
      { name: '部位', count: parts.length, unit: '个' },
      { name: '分项', count: subItems.length, unit: '个' },
      { name: '工程量', count: loadOf(parts), unit: '人工' },
    ]
  const rooms = buildings.flatMap(roomsOf)
  return [
    { name: '户型', count: types.length, unit: '个' },
    { name: '楼栋', count: buildings.length, unit: '栋' },
    { name: '单元', count: buildings.flatMap(({ children }) => children).length, unit: '个' },
    { name: '房间', count: rooms.length, unit: '套' },
    { name: '分项', count: subItems.length, unit: '项' },
    { name: '工程量', count: loadOf(rooms), unit: '人工' },
  ]
}
