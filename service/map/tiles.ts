// Draws a piece of the map: a street along two of its sides, and the places with their names.
import { MAP_PLACES } from './places.ts'

const SIZE = 256

export function drawTile(z: number, x: number, y: number): string {
  const worldSize = SIZE * 2 ** z
  const left = (longitude: number) => ((longitude + 180) / 360) * worldSize - x * SIZE
  const top = (latitude: number) =>
    (0.5 - Math.asinh(Math.tan((latitude * Math.PI) / 180)) / (2 * Math.PI)) * worldSize - y * SIZE

  // From farther off, the names would cover each other.
  const places = z < 15 ? [] : MAP_PLACES
  const drawn = places
    .map(({ longitude, latitude, name }) => ({ px: left(longitude), py: top(latitude), name }))
    // A name may reach into the next piece.
    .filter(({ px, py }) => px > -SIZE / 2 && px < SIZE * 1.5 && py > -20 && py < SIZE + 20)
    .map(
      ({ px, py, name }) =>
        `<circle cx="${px}" cy="${py}" r="3"/><text x="${px}" y="${py + 15}">${name}</text>`,
    )
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}" width="${SIZE}" height="${SIZE}" font-family="sans-serif" font-size="11" text-anchor="middle" fill="#8a5a12"><path d="M0 0h${SIZE}v${SIZE}H0z" fill="#f1eee6"/><path d="M0 ${SIZE}V0h${SIZE}" fill="none" stroke="#fff" stroke-width="22"/>${drawn.join('')}</svg>`
}
