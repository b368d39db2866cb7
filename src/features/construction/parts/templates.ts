// What depends on how a project's parts are structured.
import { decimalMath } from '@/lib'
import type { Labour, PartNames, TemplateType } from '@/server'

/** What the levels of the part tree are called. */
export const LEVEL_NAMES: Record<TemplateType, string[]> = {
  residence: ['楼栋', '单元', '楼层', '房间'],
  hotel: ['楼层', '房间'],
  hospital: ['楼栋', '楼层', '房间'],
  custom: ['部位'],
}

/** Such as "301室/A户型", within a list that is filtered by building and unit. */
export function cardTitle({ area_name, area_four, area_type }: PartNames, type: TemplateType): string {
  return [type === 'custom' ? area_name : area_four, area_type].filter(Boolean).join('/')
}

/** Such as "1栋二单元301室". */
export function partName({ area_name, area_second, area_four }: PartNames, type: TemplateType): string {
  return type === 'residence' ? area_name + area_second + area_four : area_name
}

/** In whole percent of the plan. It may be over 100, since more may be reported than was planned. */
export function completionOf(finish: Labour, plan: Labour): number {
  return decimalMath.div(decimalMath.mul(finish, 100), plan, 0) || 0
}
