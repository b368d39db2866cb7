// The reasons why the user cannot leave a step of the import yet, in the words that the user reads.
import { planOf } from './workPlan'
import { kindOf, loadKey, typeOf, withSuffix } from './importSet'
import type { ClassifiedEntry, ImportRoom, ImportSet } from './importSet'

type Fault = string | undefined

export const isDouble = (names: readonly string[], name: string) =>
  name !== '' && names.indexOf(name) !== names.lastIndexOf(name)

/** Checks the name of a new type, or of the edited type `own`. */
export function typeNameFault(set: ImportSet, name: string, own?: ClassifiedEntry): Fault {
  const label = `${kindOf(set)}名称`
  if (!name) return `${label}不能为空`
  const isTaken = set.types.some(({ id, value }) => value === name && id !== own?.id)
  return isTaken ? `${label}重复，请重新输入` : undefined
}

export function partNameFault({ parts }: ImportSet, name: string): Fault {
  const names = parts.map(({ value }) => value)
  return isDouble(names, name) ? `部位名称【${name}】不能重复` : undefined
}

export function subItemNameFault({ subItems }: ImportSet, name: string): Fault {
  const names = subItems.map((item) => item.name)
  return isDouble(names, name) ? '分项名称重复，请重新输入' : undefined
}

/** Checks the rooms of a floor that the user has changed. */
export function floorFault({ types }: ImportSet, rooms: readonly ImportRoom[]): Fault {
  if (rooms.length === 0) return '请至少添加一条数据'
  if (rooms.some(({ room }) => !room)) return '室名称不能为空'
  return rooms.every((room) => typeOf({ types }, room)) ? undefined : '请选择户型'
}

function buildingFault({ buildings, types }: ImportSet): Fault {
  if (buildings.length === 0) return '请添加【楼栋】'
  const typeIds = new Set(types.map(({ id }) => id))
  for (const { position, children: units } of buildings) {
    for (const { cell, children: floors } of units) {
      const unit = `${position} - ${cell}`
      if (floors.length === 0) return `请添加【${unit} - 楼层】`
      for (const { layer, children: rooms } of floors) {
        if (rooms.length === 0) return `请添加【${unit} - ${layer} - 房间】`
        for (const { room, typeId } of rooms) {
          if (!room) return `请填写【${unit} - ${layer} - 房间名称】`
          if (!typeIds.has(typeId)) return `请选择【${unit} - ${layer} - ${room} - 房间类别】`
        }
      }
    }
  }
  return undefined
}

function partFault({ parts, types }: ImportSet): Fault {
  const typeIds = new Set(types.map(({ id }) => id))
  const faulty = parts.find(({ value, typeId }) => !value || !typeIds.has(typeId))
  if (parts.length === 0 || faulty?.value === '') return '请填写【部位】'
  return faulty && `请选择【${faulty.value}分类】`
}

export function modelingFault(set: ImportSet): Fault {
  for (const { value } of set.parts) {
    const fault = partNameFault(set, value)
    if (fault) return fault
  }
  const faults = [
    set.types.length === 0 ? '请输入【分类名称】' : undefined,
    set.type === 'custom' ? partFault(set) : buildingFault(set),
  ]
  return faults.filter(Boolean).join('\n') || undefined
}

export function subItemFault(set: ImportSet): Fault {
  if (set.subItems.length === 0) return '请添加【分项】'
  for (const { name, time } of set.subItems) {
    const fault = subItemNameFault(set, name)
    if (fault) return fault
    if (!name) return '请填写施工分项名称'
    if (time.length === 0) return `请填写【${name}】分项计划施工时间`
  }
  return undefined
}

/** What is no number would silently count as 0. */
const isLoad = (text?: string) => Boolean(text?.trim()) && Number(text) >= 0

export function planFault(set: ImportSet): Fault {
  for (const { type, subItems } of planOf(set)) {
    const missing = subItems.find((item) => !isLoad(set.workLoads.get(loadKey(type, item))))
    // "户型" for classes, too: the site knows no other word for them.
    if (missing) return `请填写【${withSuffix(type.value, '户型')}-${missing.name}】分项计划施工工作量`
  }
  return undefined
}
