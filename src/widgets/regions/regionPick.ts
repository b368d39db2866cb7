// One opening of the region picker, as steps from state to state.
import type { Division, SiteValue } from '@/server'
import { getList, type LetterGroup } from './divisions'
import { levelOf } from './siteValue'

export interface RegionPick {
  localData: SiteValue
  /** 0 province, 1 city, 2 district. */
  level: number
  /** What there is to choose from. When nothing is left, the pick is complete. */
  list: LetterGroup[]
}

const HOT_CITIES = [
  ['北京', '北京市', '110100'],
  ['广东省', '深圳市', '440300'],
  ['上海', '上海市', '310100'],
  ['广东省', '广州市', '440100'],
  ['浙江省', '杭州市', '330100'],
  ['江苏省', '南京市', '320100'],
  ['江苏省', '苏州市', '320500'],
  ['天津', '天津市', '120100'],
  ['湖北省', '武汉市', '420100'],
  ['湖南省', '长沙市', '430100'],
  ['重庆', '重庆市', '500100'],
  ['安徽省', '蚌埠市', '340300'],
] as const

/** The municipalities are named otherwise here than in the tables, and records hold both forms. */
export const hotCity = HOT_CITIES.map(([parent_name, name, code]) => ({
  parent_name,
  superior_code: `${code.slice(0, 2)}0000`,
  code,
  name,
}))

function atLevel(localData: SiteValue, level: number): RegionPick {
  const parentCode = Array.from({ length: level }, (_, above) => levelOf(localData, above).code)
  return { localData, level, list: getList(parentCode) }
}

function isKnown(site: SiteValue, level: number): boolean {
  const { code } = levelOf(site, level)
  return atLevel(site, level).list.some(({ data }) => data.some((entry) => entry.code === code))
}

function withoutLevelsBelow(site: SiteValue, level: number): SiteValue {
  const isChosen = (index: number) => Object.values(levelOf(site, index)).some(Boolean)
  return site.map((entry, index) => (index > level && index <= 2 && isChosen(index) ? {} : entry))
}

/** Starts at the lowest stored level that the tables lead to. It never completes the pick. */
export function startPick(information: SiteValue): RegionPick {
  let pick = atLevel(information, 0)
  for (const level of [1, 2]) {
    const next = atLevel(information, level)
    if (!isKnown(information, level - 1) || !levelOf(information, level).code || next.list.length === 0) break
    pick = next
  }
  return pick
}

export function chooseEntry({ localData, level }: RegionPick, entry: Division): RegionPick {
  const chosen = withoutLevelsBelow(localData, level)
  chosen[level] = entry
  return atLevel(chosen, level + 1)
}

export function selectHot({ localData }: RegionPick, city: (typeof hotCity)[number]): RegionPick {
  const { parent_name, superior_code, name, code } = city
  return atLevel([{ name: parent_name, code: superior_code }, { name, code }, {}, ...localData.slice(3)], 2)
}

/** A tap on a level's tab. The district's does nothing, and the city's needs a province. */
export function returnToLevel(pick: RegionPick, level: number): RegionPick {
  if (level === 2 || (level === 1 && !isKnown(pick.localData, 0))) return pick
  return atLevel(withoutLevelsBelow(pick.localData, level), level)
}

/** The names on the three tabs. They end at the first stored level that the tables do not know. */
export function chosenNames({ localData }: RegionPick): string[] {
  const firstUnknown = [0, 1].find((level) => !isKnown(localData, level)) ?? 3
  return [0, 1, 2].map((level) => (level < firstUnknown ? levelOf(localData, level).name : ''))
}
