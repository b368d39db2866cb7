// Stands in for the map service, which is nobody's server of ours: it answers in a form of its own, and knows no token.
import { Hono } from 'hono'
import { DISTRICT, placesNear } from './places.ts'
import { drawTile } from './tiles.ts'

/** The key in `settings.js`. */
const KEY = 'local'
/** In metres; farther off, only the district has a name. */
const NEARBY = 1000

export const mapRoutes = new Hono()

mapRoutes.get('/tiles/:z/:x/:y', (c) => {
  const { z, x, y } = c.req.param()
  return c.body(drawTile(Number(z), Number(x), Number(y)), 200, { 'Content-Type': 'image/svg+xml' })
})

mapRoutes.get('/v3/geocode/regeo', (c) => {
  const { key, location = '' } = c.req.query()
  const [longitude = NaN, latitude = NaN] = location.split(',').map(Number)
  if (key !== KEY || Number.isNaN(latitude)) return c.json({ status: '0', info: 'INVALID_PARAMS' })
  const [nearest] = placesNear({ longitude, latitude }, NEARBY)
  const formatted_address = [...Object.values(DISTRICT), nearest?.address, nearest?.name].join('')
  return c.json({ status: '1', regeocode: { formatted_address } })
})
