// Draws a piece of the map: a grid of streets that goes on everywhere, and the places with their names.
import { MAP_PLACES, OFFICE } from './places.ts'

const SIZE = 256
/** In degrees. */
const BLOCK = 0.004
/** In px; closer streets are left out. */
const LEAST_GAP = 60
const STREETS = {
  eastWest: ['云杉路', '望湖大道', '东塘路', '湖滨路', '余兴路', '青岭街'],
  northSouth: ['余庆路', '科技大道', '体育场路', '学院路', '银杏路', '梧桐街'],
}
/** The office stands beside its streets, not on them. */
const FIRST_STREET = { latitude: OFFICE.latitude - 0.0004, longitude: OFFICE.longitude - 0.0009 }

const line = (path: string) =>
  `<path d="${path}" stroke="#dcd6ca" stroke-width="14"/><path d="${path}" stroke="#fff" stroke-width="11"/>`
const label = (x: number, y: number, text: string, own = '') =>
  `<text x="${x.toFixed(1)}" y="${y.toFixed(1)}" ${own}>${text}</text>`

export function drawTile(z: number, x: number, y: number): string {
  const worldSize = SIZE * 2 ** z
  const left = (longitude: number) => ((longitude + 180) / 360) * worldSize - x * SIZE
  const top = (latitude: number) =>
    (0.5 - Math.asinh(Math.tan((latitude * Math.PI) / 180)) / (2 * Math.PI)) * worldSize - y * SIZE
  const longitudeAt = (px: number) => ((x * SIZE + px) / worldSize) * 360 - 180
  const latitudeAt = (px: number) =>
    (Math.atan(Math.sinh(Math.PI * (1 - (2 * (y * SIZE + px)) / worldSize))) * 180) / Math.PI

  /** The streets between two degrees, by their number. */
  function streetsIn(from: number, to: number, first: number): number[] {
    const blockSize = (BLOCK / 360) * worldSize
    const step = 2 ** Math.max(Math.ceil(Math.log2(LEAST_GAP / blockSize)), 0)
    const numbers: number[] = []
    for (let n = Math.floor((from - first) / BLOCK / step) * step; first + n * BLOCK <= to + BLOCK; n += step)
      numbers.push(n)
    return numbers
  }
  const nameOf = (names: string[], number: number) => names.at(number % names.length) ?? ''

  const { latitude, longitude } = FIRST_STREET
  const rows = streetsIn(latitudeAt(SIZE), latitudeAt(0), latitude).map(
    (n) => [top(latitude + n * BLOCK), n] as const,
  )
  const columns = streetsIn(longitudeAt(0), longitudeAt(SIZE), longitude).map(
    (n) => [left(longitude + n * BLOCK), n] as const,
  )
  const places =
    z < 15 ? [] : MAP_PLACES.map((place) => [left(place.longitude), top(place.latitude), place.name] as const)
  const drawn = [
    ...rows.map(([at]) => line(`M-9 ${at}H265`)),
    ...columns.map(([at]) => line(`M${at} -9V265`)),
    ...rows.map(([at, n]) => label(150, at + 4, nameOf(STREETS.eastWest, n))),
    ...columns.map(([at, n]) => label(at, 60, nameOf(STREETS.northSouth, n), 'writing-mode="vertical-rl"')),
    ...places
      .filter(([px, py]) => px > -SIZE / 2 && px < SIZE * 1.5 && py > -20 && py < SIZE + 20)
      .map(
        ([px, py, name]) =>
          `<circle cx="${px}" cy="${py}" r="3"/>${label(px, py + 15, name, 'fill="#8a5a12"')}`,
      ),
  ]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}" width="${SIZE}" height="${SIZE}" font-family="sans-serif" font-size="11" text-anchor="middle" fill="#6b6459"><path d="M0 0h${SIZE}v${SIZE}H0z" fill="#f1eee6"/>${drawn.join('')}</svg>`
}
