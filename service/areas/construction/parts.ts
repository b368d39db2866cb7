import type { ConstructionPart, PartBuilding, PartFilterData, PartTreeNode } from '@/server/types'
import { object, Refusal, signedInUser, text, texts, type Answers, type Call } from '../../call.ts'
import { usernameOf } from '../accounts/world.ts'
import { groupBy } from '../projects/books.ts'
import { projectOf } from '../projects/world.ts'
import { inAll, manDays, sumUp, weigher } from './figures.ts'
import { addPart, findConstruction, type Construction, type Part } from './world.ts'

const LEVELS = ['area_name', 'area_second', 'area_third', 'area_four'] as const
const NAMES = [...LEVELS, 'area_type'] as const

/** What a project without parts has. */
const nothing = (project_sn: string): Construction => ({ project_sn, type: 'custom', types: [], parts: [] })

export function ownConstruction(call: Call): Construction {
  const { sn } = projectOf(call)
  return findConstruction(call.world, sn) ?? nothing(sn)
}

export function partNamed(call: Call, construction: Construction, field: string): Part {
  const part = construction.parts.find(({ id }) => id === text(call, field))
  if (!part) throw new Refusal('该部位不存在或已删除')
  return part
}

export const levelsOf = ({ type }: Pick<Construction, 'type'>) =>
  type === 'custom' ? LEVELS.slice(0, 1) : LEVELS

export function pictureOf({ types }: Construction, { area_type }: Part): string {
  return types.find(({ title }) => title === area_type)?.image ?? ''
}

function buildingsOf(parts: readonly Part[]): PartBuilding[] {
  return [...groupBy(parts, (part) => part.area_name)].map(([area_name, inBuilding]) => ({
    area_name,
    area_second: [...groupBy(inBuilding, (part) => part.area_second)].map(([area_second, inUnit]) => ({
      area_second,
      area_third: [...new Set(inUnit.map((part) => part.area_third))],
    })),
  }))
}

function filterDataOf(construction: Construction): PartFilterData {
  const { parts, type } = construction
  return {
    area_position: buildingsOf(parts),
    area_type: [...new Set(parts.map((part) => part.area_type))],
    template: { type },
  }
}

/** The parts that a `PartSearch` leaves. */
function search(call: Call, parts: readonly Part[]): Part[] {
  const wanted = object(call, 'search')
  const [building, unit] = [text(wanted, 'area_name'), text(wanted, 'area_second')]
  const [floors, types] = [texts(wanted, 'area_third'), texts(wanted, 'area_type')]
  return parts.filter(
    ({ area_name, area_second, area_third, area_type }) =>
      (!building || area_name === building) &&
      (!unit || area_second === unit) &&
      (floors.length === 0 || floors.includes(area_third)) &&
      (types.length === 0 || types.includes(area_type)),
  )
}

function treeOf(parts: readonly Part[], levels: readonly (typeof LEVELS)[number][]): PartTreeNode[] {
  const [level = 'area_name', ...below] = levels
  if (below.length === 0)
    return parts.map(({ id, area_type, [level]: name }) => ({ id, label: name, value: name, area_type }))
  return [...groupBy(parts, (part) => part[level])].map(([name, group]) => ({
    label: name,
    value: name,
    children: treeOf(group, below),
  }))
}

function checkNames(construction: Construction, names: Partial<Part>, own?: Part): void {
  const levels = levelsOf(construction)
  if (levels.some((level) => !names[level]?.trim())) throw new Refusal('部位名称不能为空')
  const isSame = (part: Part) => levels.every((level) => part[level] === names[level])
  if (construction.parts.some((part) => part !== own && isSame(part))) throw new Refusal('该部位已存在')
}

export const partAnswers: Answers = {
  'GET /api/project_progress/search_home'(call) {
    const construction = findConstruction(call.world, projectOf(call).sn)
    return { data: construction ? filterDataOf(construction) : [] }
  },

  'GET /api/project_progress/list_home'(call) {
    const construction = ownConstruction(call)
    const weigh = weigher(construction)
    const data = search(call, construction.parts).map((part): ConstructionPart => {
      const { works, userId, ...names } = part
      const { plan, finish } = sumUp([part], inAll)
      return {
        ...names,
        area_type_image: pictureOf(construction, part),
        total_acreage: manDays(plan),
        total_finish: manDays(finish),
        weight: weigh([part]),
        handle_name: usernameOf(call.world, userId),
      }
    })
    return { data }
  },

  'GET /api/project_progress/area_list'(call) {
    const construction = ownConstruction(call)
    return { data: treeOf(construction.parts, levelsOf(construction)) }
  },

  'POST /api/project_progress/store_area'(call) {
    const construction = ownConstruction(call)
    const given = Object.fromEntries(
      NAMES.filter((name) => name in call.fields).map((name) => [name, text(call, name)]),
    )
    const own = 'id' in call.fields ? partNamed(call, construction, 'id') : undefined
    checkNames(construction, { ...own, ...given }, own)
    if (own) Object.assign(own, given)
    else addPart(call.world, construction, { ...given, userId: signedInUser(call).id })
    if (!findConstruction(call.world, construction.project_sn)) call.world.constructions.push(construction)
    return { msg: '保存成功' }
  },

  'POST /api/project_progress/del_area'(call) {
    const construction = ownConstruction(call)
    const part = partNamed(call, construction, 'id')
    construction.parts = construction.parts.filter((held) => held !== part)
    return { msg: '删除成功' }
  },
}
