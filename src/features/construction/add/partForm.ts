// What is entered for a new part, and what each name can be chosen from.
import type { PartBuilding, PartFilterData, PartNames, PartUnit, TemplateType } from '@/server'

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

/** A record of the server with its levels below it, or a bare name that the user has added. */
type Option = string | PartBuilding | PartUnit

interface PartDraft {
  names: Partial<PartNames>
  buildings: (PartBuilding | string)[]
  types: string[]
  /** The last name that the user has added in each field. Only this name can be changed there. */
  added: Partial<PartNames>
}

export function newDraft(filters: PartFilterData | []): PartDraft {
  const { area_position = [], area_type = [] } = Array.isArray(filters) ? {} : filters
  const buildings = area_position.map((building) => ({
    ...building,
    area_second:
      building.area_second?.map((unit) => ({ ...unit, area_third: [...(unit.area_third ?? [])] })) ?? [],
  }))
  return { names: {}, buildings, types: area_type.flatMap((type) => type || []), added: {} }
}

const nameOf = (option: Option): string => {
  if (typeof option === 'string') return option
  return 'area_name' in option ? option.area_name : option.area_second
}

function findRecord<Held extends Option>(options: Held[], name?: string) {
  return options.find(
    (option): option is Exclude<Held, string> => typeof option !== 'string' && nameOf(option) === name,
  )
}

/** The names to choose from in a field. Below a building or a unit that the user has added, there are none. */
function listOf({ names, buildings, types }: PartDraft, field: NameField['name']): Option[] {
  if (field === 'area_type') return types
  if (field === 'area_name') return buildings
  const units: Option[] = findRecord(buildings, names.area_name)?.area_second ?? []
  if (field === 'area_second') return units
  const unit = findRecord(units, names.area_second)
  return unit && 'area_third' in unit ? (unit.area_third ?? []) : []
}

export const optionsOf = (draft: PartDraft, field: NameField['name']) => listOf(draft, field).map(nameOf)

/** The field holds a name that was added through it. */
export function canChangeName({ names, added }: PartDraft, field: NameField['name']): boolean {
  return added[field] !== undefined && added[field] === names[field]
}

/** Adds a typed name to the list of a field, and chooses it. It replaces the name that was added there before. */
export function takeName(draft: PartDraft, field: NameField['name'], name: string): void {
  const list = listOf(draft, field)
  const former = canChangeName(draft, field) ? list.indexOf(draft.added[field] ?? '') : -1
  if (former >= 0) list.splice(former, 1)
  const isNew = !list.some((option) => nameOf(option) === name)
  if (isNew) list.push(name)
  draft.added[field] = isNew ? name : undefined
  draft.names[field] = name
}

/** What has to be entered first, if anything. */
export function draftFault({ names }: PartDraft, fields: readonly NameField[]): string | undefined {
  const missing = fields.find(({ name, isRequired }) => isRequired && !names[name]?.trim())
  return missing && `请先${missing.title ? '选择' : '输入'}${missing.label}`
}
