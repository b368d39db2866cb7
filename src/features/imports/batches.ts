import type { ImportBatch, ImportedBuilding, ImportedPart } from '@/server'
import type { ImportBuilding, ImportPart, ImportSet, Typed } from './importSet'
import { weigh } from './workPlan'

/** The requests that bring an import to the server: one for each building or part, in their order. */
export function batchesOf(set: ImportSet, project_sn: string): ImportBatch[] {
  const { type, template_type, types, buildings, parts } = set
  const { worksOf } = weigh(set)
  const names = new Map(types.map(({ id, value }) => [id, value]))
  const planned = (place: Typed) => ({ type: names.get(place.typeId) ?? '', subItems: worksOf(place) })

  const toBuilding = ({ position, children: units }: ImportBuilding): ImportedBuilding => ({
    title: position,
    children: units.map(({ cell, children: floors }) => ({
      title: cell,
      children: floors.map(({ layer, children: rooms }) => ({
        title: layer,
        children: rooms.map((room) => ({ title: room.room, id: room.typeId, ...planned(room) })),
      })),
    })),
  })
  const toPart = (part: ImportPart): ImportedPart => ({ title: part.value, ...planned(part) })

  const area_type_method = types.map(({ value: title, imgUrl: image }) => ({ title, image }))
  const entries = type === 'custom' ? parts.map(toPart) : buildings.map(toBuilding)
  return entries.map((entry, index) => ({
    project_sn,
    area_type_method,
    type,
    template_type,
    batch: index + 1,
    data: [entry],
  }))
}
