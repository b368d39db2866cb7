// What is entered for one template. Rooms, parts, works and loads refer to a house type or class by its id only. So
// a type can be renamed, deleted or added without a change to them.
import { uuid } from '@/lib'
import type { SubTemplate, TemplateChoice, TemplateType } from '@/server'

/** A house type of a "residence" import, or a class of a "custom" one. */
export interface ClassifiedEntry {
  id: string
  value: string
  /** Empty without a picture. */
  imgUrl: string
}

/** A room or part. Its type may have been deleted, or not chosen yet. */
export interface Typed {
  typeId: string
}

export interface ImportRoom extends Typed {
  room: string
}

export interface ImportFloor {
  layer: string
  children: ImportRoom[]
}

export interface ImportUnit {
  cell: string
  children: ImportFloor[]
}

export interface ImportBuilding {
  position: string
  children: ImportUnit[]
}

/** Of a "custom" import. */
export interface ImportPart extends Typed {
  id: string
  value: string
}

export interface ImportSubItem {
  id: string
  name: string
  /** The first and the last day, or nothing yet. */
  time: string[]
  /** The types that the work does not apply to. So the work applies to each new type. */
  exceptTypes: string[]
}

export interface ImportSet extends TemplateChoice {
  types: ClassifiedEntry[]
  buildings: ImportBuilding[]
  parts: ImportPart[]
  subItems: ImportSubItem[]
  /** The labour as the user has typed it, by `loadKey`. */
  workLoads: Map<string, string>
}

export const newSubItem = (name = ''): ImportSubItem => ({ id: uuid(0), name, time: [], exceptTypes: [] })

export function newSet(type: TemplateType, { templateType, templateItemize }: SubTemplate): ImportSet {
  const subItems = (templateItemize ?? []).map((name) => newSubItem(name))
  return {
    type,
    template_type: templateType,
    types: [],
    buildings: [],
    parts: [],
    subItems,
    workLoads: new Map(),
  }
}

/** A renamed work loses its loads. A renamed type keeps them. */
export const loadKey = (type: ClassifiedEntry, work: ImportSubItem) => `${type.id} ${work.name}`

export const typeOf = ({ types }: { types: readonly ClassifiedEntry[] }, { typeId }: Typed) =>
  types.find(({ id }) => id === typeId)

export const roomsOfUnit = ({ children }: ImportUnit) => children.flatMap((floor) => floor.children)

export const roomsOf = ({ children }: ImportBuilding) => children.flatMap(roomsOfUnit)

/** The rooms or parts that have this type. */
export const placesOf = ({ buildings, parts }: ImportSet, { id }: ClassifiedEntry): Typed[] =>
  [...buildings.flatMap(roomsOf), ...parts].filter(({ typeId }) => typeId === id)

/** The word for a type in this import. */
export const kindOf = ({ type }: ImportSet) => (type === 'custom' ? '分类' : '户型')

/** Makes "A户型" of "A". A name that contains the suffix stays. */
export const withSuffix = (name: string, suffix: string) => (name.includes(suffix) ? name : name + suffix)

export const labelOfType = (set: ImportSet, { value }: ClassifiedEntry) => withSuffix(value, kindOf(set))
