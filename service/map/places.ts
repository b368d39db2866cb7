// What the map service knows. All of it is made up, and stands around the demonstration's office.
import type { Position } from '@/device/types'

export interface MapPlace extends Position {
  name: string
  address: string
}

const OFFICE: Position = { latitude: 30.2746, longitude: 120.0227 }
export const DISTRICT = { pname: '浙江省', cityname: '杭州市', adname: '余杭区' }

/** How many ten-thousandths of a degree they lie east and north of the office. */
const PLACES: [name: string, address: string, east: number, north: number][] = [
  ['青岭建设工程有限公司', '云杉路88号', 0, 0],
  ['云杉路综合管廊项目部', '云杉路与科技大道交叉口', 31, 3],
  ['云杉路地铁站', '云杉路112号', 12, -3],
  ['云杉小区', '云杉路60号', -17, 7],
  ['云杉幼儿园', '云杉路52号', -26, 4],
  ['青岭便利店', '云杉路90号', 5, 3],
  ['余杭建材市场', '科技大道15号', 37, -13],
  ['永固混凝土搅拌站', '科技大道201号', 39, 58],
  ['宏达钢材仓库', '科技大道88号', 35, 24],
  ['科技大道加油站', '科技大道120号', 43, 35],
  ['望湖花园二期工地', '望湖大道66号', -9, 45],
  ['望湖花园一期', '望湖大道58号', -21, 47],
  ['望湖大道公交站', '望湖大道70号', 3, 43],
  ['望湖公园', '望湖大道99号', 16, 55],
  ['望湖酒店', '望湖大道101号', 24, 46],
  ['望湖社区卫生站', '望湖大道40号', -37, 44],
  ['青岭中学', '青岭街20号', -14, -35],
  ['青岭中学体育馆工地', '青岭街22号', -8, -37],
  ['青岭街菜市场', '青岭街45号', 9, -43],
  ['青岭派出所', '青岭街61号', 18, -37],
  ['青岭小区', '青岭街8号', -33, -44],
  ['东塘河整治工程项目部', '东塘路5号', -51, 84],
  ['东塘河泵站', '东塘路9号', -42, 88],
  ['东塘新村', '东塘路33号', -16, 86],
  ['东塘物流园', '东塘路71号', 27, 91],
  ['梧桐街停车场', '梧桐街12号', -45, 13],
  ['梧桐书店', '梧桐街18号', -43, 21],
  ['梧桐街劳务市场', '梧桐街30号', -47, 30],
  ['梧桐公寓', '梧桐街41号', -52, -18],
  ['余杭区图书馆', '银杏路2号', -83, -6],
  ['银杏路派出所', '银杏路17号', -85, 14],
  ['银杏苑', '银杏路25号', -92, 25],
  ['余杭人民医院', '银杏路50号', -81, 49],
  ['体育场路小学', '体育场路6号', 77, -5],
  ['余杭体育场', '体育场路10号', 86, 9],
  ['体育场路工人宿舍', '体育场路28号', 78, 31],
  ['区行政服务中心', '体育场路60号', 84, 52],
  ['余兴路五金店', '余兴路3号', -12, -83],
  ['余兴机械租赁站', '余兴路19号', 21, -85],
  ['余兴路驾校', '余兴路44号', 55, -88],
]

export const MAP_PLACES: MapPlace[] = PLACES.map(([name, address, east, north]) => ({
  name,
  address,
  longitude: OFFICE.longitude + east / 10_000,
  latitude: OFFICE.latitude + north / 10_000,
}))

const METRES_PER_DEGREE = 111_195

/** In metres. */
function distanceBetween(a: Position, b: Position): number {
  const shrink = Math.cos((a.latitude * Math.PI) / 180)
  return METRES_PER_DEGREE * Math.hypot(a.latitude - b.latitude, (a.longitude - b.longitude) * shrink)
}

/** The nearest first. */
export function placesNear(position: Position, radius: number): MapPlace[] {
  const distanceOf = (place: MapPlace) => distanceBetween(position, place)
  return MAP_PLACES.filter((place) => distanceOf(place) <= radius).sort(
    (a, b) => distanceOf(a) - distanceOf(b),
  )
}
