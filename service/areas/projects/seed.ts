// Some thirty projects: one with two years of business, one at a loss, finished ones, a sample, and one with nothing yet.
import type { World } from '../../world.ts'
import { QINGLING } from '../../people.ts'
import type { Project } from './world.ts'

type Row = [
  title: string,
  client: string,
  type: string,
  owner: string,
  area: number,
  months: number,
  finished?: true,
]

/** `months` ago the contract was signed; none for 0. */
// prettier-ignore
const PROJECTS: Row[] = [
  ['云杉路综合管廊', '杭州余杭城建集团', '市政工程', '市政事业部', 46200, 24],
  ['望湖花园二期', '望湖置业有限公司', '住宅', '房建事业部', 128500.5, 8],
  ['青岭中学体育馆', '余杭区教育局', '教育建筑', '房建事业部', 9860, 6],
  ['东塘河整治工程', '余杭区水利局', '水利工程', '市政事业部', 0, 14, true],
]

/** Of the larger company only. */
// prettier-ignore
const MORE_PROJECTS: Row[] = [
  ['示例项目：滨江商务中心', '示例建设单位', '商业综合体', '房建事业部', 52000, 3],
  ['南苑街道养老服务中心', '余杭区民政局', '商业综合体', '房建事业部', 12400, 0],
  ['城西科创园标准厂房及配套设施工程一标段（含室外管网与景观绿化）', '杭州城西科创产业园区开发建设管理有限公司', '工业厂房', '房建事业部', 86400, 5],
  ['仁和大道改造提升', '杭州余杭城建集团', '市政工程', '市政事业部', 31800, 4],
  ['良渚第二小学扩建', '余杭区教育局', '教育建筑', '房建事业部', 15200, 3],
  ['径山水库除险加固', '余杭区水利局', '水利工程', '市政事业部', 0, 5],
  ['临平智造谷二期', '临平产业投资有限公司', '工业厂房', '房建事业部', 64000, 3],
  ['望湖雅苑一期', '望湖置业有限公司', '住宅', '房建事业部', 97600, 2],
  ['五常港桥梁工程', '杭州余杭城建集团', '市政工程', '市政事业部', 4200, 4],
  ['瓶窑镇安置小区', '瓶窑镇人民政府', '住宅', '房建事业部', 74300, 3],
  ['青岭生鲜冷链中心', '青岭物流有限公司', '工业厂房', '房建事业部', 22800, 2],
  ['塘栖古镇游客中心', '塘栖旅游开发有限公司', '商业综合体', '房建事业部', 8600, 4],
  ['余杭塘路污水管网', '余杭水务集团', '市政工程', '市政事业部', 18600, 3],
  ['闲林幼儿园新建', '余杭区教育局', '教育建筑', '房建事业部', 6900, 2],
  ['苕溪护岸工程', '余杭区水利局', '水利工程', '市政事业部', 0, 4],
  ['星桥人才公寓', '临平产业投资有限公司', '住宅', '房建事业部', 41200, 3],
  ['勾庄地下停车场', '勾庄商贸有限公司', '商业综合体', '房建事业部', 19500, 2],
  ['东湖路绿道', '临平区园林局', '市政工程', '市政事业部', 12000, 3],
  ['崇贤高中宿舍楼', '临平区教育局', '教育建筑', '房建事业部', 11300, 2],
  ['老余杭农贸市场改造', '余杭商贸集团', '商业综合体', '房建事业部', 5400, 14, true],
  ['百丈镇村道硬化', '百丈镇人民政府', '市政工程', '市政事业部', 9800, 16, true],
  ['黄湖水厂清水池', '余杭水务集团', '水利工程', '市政事业部', 2600, 15, true],
  ['乔司厂房钢结构', '乔司实业有限公司', '工业厂房', '房建事业部', 17400, 13, true],
  ['望湖水街', '望湖置业有限公司', '住宅', '房建事业部', 112000, 18, true],
  ['中泰小学风雨操场', '余杭区教育局', '教育建筑', '房建事业部', 3800, 15, true],
  ['长乐林场防火道路', '余杭区林业局', '市政工程', '市政事业部', 7600, 17, true],
]

/**
 * Counts from the current month in local time; `Date` carries over the years, so 5 months before
 * March 2024 is 2023-10. Negative months lead into the future. `day` is written as given, so it
 * has to exist in every month, as 1, 15 and 28 do.
 */
export const monthsBefore = (world: World, months: number, day = 1) => {
  const now = new Date(world.now())
  const date = new Date(now.getFullYear(), now.getMonth() - months, day)
  return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}-${String(day).padStart(2, '0')}`
}

export function seedProjects(world: World): void {
  for (const { id: companyId } of world.companies) {
    // The shared projects come first so that they have the same position, and thus the same last
    // digits, in every company.
    const rows = companyId === QINGLING ? [...PROJECTS, ...MORE_PROJECTS] : PROJECTS
    // A project's number is its place in the list: the first of company 11 is XM1101. Inserting a
    // row higher up renumbers all that follow, so new ones belong at the end.
    rows.forEach(([title, client, type, owner, area, months, isFinished], index) => {
      // A finished project of 14 months was due on the 28th three months ago and finished on the
      // 15th two months ago. Finished rows need at least 13 months for that date to be surely
      // past; the others are due twelve months from now. An area of 0 is stored as empty text, and
      // a title that begins with 示例 marks the sample.
      world.projects.push({
        companyId,
        sn: `XM${companyId}${String(index + 1).padStart(2, '0')}`,
        title,
        client,
        type,
        owner,
        area: area ? String(area) : '',
        start: monthsBefore(world, months),
        end: monthsBefore(world, isFinished ? months - 11 : -12, 28),
        ...(isFinished && { finishedOn: monthsBefore(world, months - 12, 15) }),
        ...(title.startsWith('示例') && { isExample: true as const }),
      } satisfies Project)
    })
  }
}
