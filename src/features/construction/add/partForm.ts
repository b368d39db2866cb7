// What is entered for a new part, and what each name can be chosen from.
import type { PartNames, PartUnit, TemplateType } from '@/server'
import type { PartFilters } from '../parts/requests'

export interface NameField {
  name: keyof PartNames
  label: string
  /** What the list to choose from is called. Without one, the name is typed. */
  title?: string
  isRequired: boolean
}

export const NAME_FIELDS: Record<TemplateType, NameField[]> = {
  residence: [
    { name: 'area_four', label: '房间名称', isRequired: true },
    { name: 'area_type', label: '所属户型', title: '户型', isRequired: false },
    { name: 'area_name', label: '所属楼栋', title: '楼栋', isRequired: true },
    { name: 'area_second', label: '所属单元', title: '单元', isRequired: true },
    { name: 'area_third', label: '所属楼层', title: '楼层', isRequired: true },
  ],
  custom: [
    { name: 'area_type', label: '分类', isRequired: false },
    { name: 'area_name', label: '部位', isRequired: true },
  ],
  hotel: [],
  hospital: [],
}

/** A name to choose from, with those below it: the units of a building, the floors of a unit. */
interface Place {
  name: string
  below: Place[]
}

interface PartDraft {
  names: Partial<PartNames>
  buildings: Place[]
  types: Place[]
  /** The last name that the user has added in each field. Only this name can be changed there. */
  added: Partial<PartNames>
}

const place = (name: string, below: Place[] = []): Place => ({ name, below })

export function newDraft({ buildings, types }: PartFilters): PartDraft {
  const unit = ({ area_second, area_third }: PartUnit) =>
    place(
      area_second,
      area_third?.map((floor) => place(floor)),
    )
  const places = buildings.map(({ area_name, area_second }) => place(area_name, area_second?.map(unit)))
  return { names: {}, buildings: places, types: types.map((type) => place(type)), added: {} }
}

const placesBelow = (places: Place[], wanted?: string) =>
  places.find(({ name }) => name === wanted)?.below ?? []

/** What can be chosen in a field. */
function listOf({ names, buildings, types }: PartDraft, field: NameField['name']): Place[] {
  if (field === 'area_type') return types
  if (field === 'area_name') return buildings
  const units = placesBelow(buildings, names.area_name)
  return field === 'area_second' ? units : placesBelow(units, names.area_second)
}

export const optionsOf = (draft: PartDraft, field: NameField['name']) =>
  listOf(draft, field).map(({ name }) => name)

/** The field holds a name that was added through it. */
export function canChangeName({ names, added }: PartDraft, field: NameField['name']): boolean {
  return added[field] !== undefined && added[field] === names[field]
}

/** Adds a typed name to the list of a field, and chooses it. It replaces the name that was added there before. */
export function takeName(draft: PartDraft, field: NameField['name'], name: string): void {
  const list = listOf(draft, field)
  const former = canChangeName(draft, field) ? list.findIndex((held) => held.name === draft.added[field]) : -1
  const [replaced] = former < 0 ? [] : list.splice(former, 1)
  const isNew = !list.some((held) => held.name === name)
  if (isNew) list.push(place(name, replaced?.below))
  draft.added[field] = isNew ? name : undefined
  draft.names[field] = name
}

/** What has to be entered first, if anything. */
export function draftFault({ names }: PartDraft, fields: readonly NameField[]): string | undefined {
  const missing = fields.find(({ name, isRequired }) => isRequired && !names[name]?.trim())
  return missing && `请先${missing.title ? '选择' : '输入'}${missing.label}`
}
