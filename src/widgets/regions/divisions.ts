// China's administrative divisions. `scripts/makeDivisions.js` writes the tables: the entries under each
// superior code as one text of "letter code name", which is only taken apart when that list is shown.
import type { Division } from '@/server'
import tables from './divisions.json'

export interface LetterGroup {
  letter: string
  data: Division[]
}

const { provinceList } = tables
const cityList: Partial<Record<string, string>> = tables.cityList
const areaList: Partial<Record<string, string>> = tables.areaList

/** The provinces for an empty path, the cities under [province], the districts under [province, city]. */
export function getList(parentCode: readonly string[]): LetterGroup[] {
  const superior = parentCode.at(-1) ?? ''
  const text: unknown = [provinceList, cityList[superior], areaList[superior]][parentCode.length]
  const groups = new Map<string, Division[]>()
  for (const row of typeof text === 'string' ? text.split(',') : []) {
    const [letter = '', code = '', name = ''] = row.split(' ')
    groups.set(letter, [...(groups.get(letter) ?? []), { name, code }])
  }
  return Array.from(groups, ([letter, data]) => ({ letter, data }))
}
