// What is typed for a new building, and the building that it makes. All floors of a unit get the same households.
import { numberToChinese, twoDigits } from '@/lib'
import {
  typeOf,
  type ClassifiedEntry,
  type ImportBuilding,
  type ImportRoom,
  type ImportUnit,
} from './importSet'

interface UnitDraft {
  floors: string
  households: string
  /** The type of each household. When the user changes 12 to 13, the count is 1 in between: the other types stay. */
  typeIds: string[]
}

export interface BuildingDraft {
  name: string
  unitCount: string
  /** Units beyond a smaller count stay, too. */
  units: UnitDraft[]
}

export const newBuildingDraft = (): BuildingDraft => ({ name: '', unitCount: '', units: [] })

const buildingName = (typed: string) => `第${typed}栋`
export const unitName = (index: number) => `${numberToChinese(index + 1)}单元`
export const householdName = (index: number) => `${twoDigits(index + 1)}室`

/** Adds drafts until there is one for each unit. */
export function growUnits({ unitCount, units }: BuildingDraft): void {
  while (units.length < Number(unitCount)) units.push({ floors: '', households: '', typeIds: [] })
}

const countText = (list: readonly unknown[]) => (list.length > 0 ? String(list.length) : '')

function unitDraftOf({ children: floors }: ImportUnit, types: readonly ClassifiedEntry[]): UnitDraft {
  const households = floors[0]?.children ?? []
  // A type may have been deleted since.
  const typeIds = households.map((room) => typeOf({ types }, room)?.id ?? '')
  return { floors: countText(floors), households: countText(households), typeIds }
}

/** Puts the units of another building in place of those that were entered. */
export function copyUnits(
  draft: BuildingDraft,
  source: ImportBuilding | undefined,
  types: readonly ClassifiedEntry[],
): void {
  draft.units = (source?.children ?? []).map((unit) => unitDraftOf(unit, types))
  draft.unitCount = countText(draft.units)
}

const countedUnits = ({ unitCount, units }: BuildingDraft) => units.slice(0, Number(unitCount))

function unitFault({ floors, households, typeIds }: UnitDraft, index: number): string | undefined {
  const unit = unitName(index)
  if (!Number(floors)) return `请先选择${unit}的总层数`
  if (!Number(households)) return `请先选择${unit}的每层户数`
  const untyped = Array.from({ length: Number(households) }, (_, place) => typeIds[place]).findIndex(
    (id) => !id,
  )
  return untyped < 0 ? undefined : `请先选择${unit}${householdName(untyped)}的户型数据`
}

export function doubleNameFault(name: string, buildingNames: readonly string[]): string | undefined {
  const position = buildingName(name)
  return buildingNames.includes(position) ? `楼栋名称【${position}】已存在，请重新输入` : undefined
}

export function draftFault(draft: BuildingDraft, buildingNames: readonly string[]): string | undefined {
  if (!draft.name.trim()) return '请先填写楼栋名称'
  const double = doubleNameFault(draft.name, buildingNames)
  if (double) return double
  if (!draft.unitCount) return '请先填写单元数'
  if (!Number(draft.unitCount)) return '单元数不可为0'
  return countedUnits(draft).map(unitFault).find(Boolean)
}

function roomsOnFloor({ households, typeIds }: UnitDraft, floor: number): ImportRoom[] {
  return Array.from({ length: Number(households) }, (_, index) => ({
    room: `${floor}${householdName(index)}`,
    typeId: typeIds[index] ?? '',
  }))
}

export function toBuilding(draft: BuildingDraft): ImportBuilding {
  const units = countedUnits(draft).map((unit, index) => ({
    cell: unitName(index),
    children: Array.from({ length: Number(unit.floors) }, (_, below) => ({
      layer: `${below + 1}楼`,
      children: roomsOnFloor(unit, below + 1),
    })),
  }))
  return { position: buildingName(draft.name), children: units }
}
