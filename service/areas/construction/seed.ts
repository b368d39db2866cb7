// A residential project in the middle of its works, and one that is a plain list of places.
import { DAY } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { dayIn, type World } from '../../world.ts'
import { sitePicture } from '../home/seed.ts'
import { addPart, addReport, addWork, type Construction, type Part, type WorkInput } from './world.ts'

const LONG_TYPE = 'C户型（顶层复式带露台）'

const TYPES = [
  { title: 'A户型', image: sitePicture(212, 'A户型') },
  { title: 'B户型', image: sitePicture(160, 'B户型') },
]

/** Their labour, and from which to which day from now on they are planned. */
const WORKS: [name: string, labour: number, start: number, finish: number][] = [
  ['砌体工程', 12, -40, -12],
  ['水电预埋', 8, -25, -2],
  ['抹灰工程', 10, -10, 14],
  ['卫生间及厨房防水工程', 4.5, 5, 20],
  ['地砖铺贴', 9, 15, 40],
  ['门窗安装', 6, 30, 45],
]

const SMALL_WORKS = [
  '测量放线 墙面找平 地面找平 踢脚线 吊顶龙骨 吊顶面板 腻子批嵌 乳胶漆 木门安装 五金安装',
  '洁具安装 橱柜安装 灯具安装 开关插座 弱电穿线 空调管线 地暖铺设 窗台石 淋浴隔断 保洁',
].flatMap((line) => line.split(' '))

function planned(world: World, [sub_name, acreage, start, finish]: (typeof WORKS)[number]): WorkInput {
  return { sub_name, acreage, plan_start_time: dayIn(world, start), plan_finish_time: dayIn(world, finish) }
}

const foreman = DEMO_PEOPLE.foreman.id

/** The lower floors are further on. */
function report(world: World, { works }: Part, floor: number): void {
  const rates = [[60, 100], [100 - floor * 10], floor < 3 ? [40 - floor * 10] : []]
  rates.forEach((steps, index) => {
    const work = works[index]
    if (!work) return
    steps.forEach((progress_rate, step) => {
      const days = -9 + index * 3 + step * 2
      const by = step === 0 ? DEMO_PEOPLE.ganger.id : foreman
      addReport(
        world,
        work,
        by,
        { progress_rate, reporting_time: dayIn(world, days) },
        world.now() + days * DAY,
      )
    })
  })
}

function seedResidence(world: World, construction: Construction): void {
  const buildings = { '1栋': ['一单元', '二单元'], '2栋': ['一单元'], 云栖里南区10栋及裙房: ['一单元'] }
  for (const [area_name, units] of Object.entries(buildings)) {
    for (const area_second of units) {
      for (let floor = 1; floor <= 6; floor++) {
        for (const [index, type] of ['A户型', 'B户型', floor === 6 ? LONG_TYPE : 'A户型'].entries()) {
          const names = { area_name, area_second, area_third: `${floor}楼`, area_type: type }
          const area_four = `${floor}0${index + 1}室`
          const part = addPart(world, construction, { ...names, area_four, userId: foreman })
          for (const work of WORKS) addWork(world, part, planned(world, work))
          if (area_name === '1栋') report(world, part, floor)
        }
      }
    }
  }
  // One room is planned down to the last hinge.
  for (const [index, name] of SMALL_WORKS.entries())
    if (construction.parts[0])
      addWork(world, construction.parts[0], planned(world, [name, 1, 20 + index, 24 + index]))
}

function seedPlaces(world: World, construction: Construction): void {
  const places = {
    主体结构: ['比赛馆', '训练馆', '看台'],
    室外工程: ['篮球场', '环形跑道及排水沟', '停车场'],
    '': ['门卫室'],
  }
  for (const [area_type, names] of Object.entries(places)) {
    for (const area_name of names) {
      const part = addPart(world, construction, { area_name, area_type, userId: foreman })
      for (const work of WORKS.slice(0, 3)) addWork(world, part, planned(world, work))
      if (area_type === '主体结构') report(world, part, 2)
    }
  }
}

/** The other projects have no parts yet. */
export function seedConstructions(world: World): void {
  for (const { title, sn: project_sn } of world.projects) {
    if (title === '望湖花园二期') {
      const template = { type: 'residence', template_type: 'residence_fitting' } as const
      const construction: Construction = { project_sn, ...template, types: TYPES, parts: [] }
      world.constructions.push(construction)
      seedResidence(world, construction)
    } else if (title === '青岭中学体育馆') {
      const construction: Construction = { project_sn, type: 'custom', types: [], parts: [] }
      world.constructions.push(construction)
      seedPlaces(world, construction)
    }
  }
}
