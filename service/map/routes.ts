// Stands in for the map service, which is nobody's server of ours: it answers in a form of its own, and knows no token.
import { Hono } from 'hono'
import { DISTRICT, MAP_PLACES, placesNear, type MapPlace } from './places.ts'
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

const REFUSAL = { status: '0', info: 'INVALID_PARAMS' }

/** Longitude and latitude, with no more than six decimals. */
const LOCATION = /^-?\d+(\.\d{1,6})?,-?\d+(\.\d{1,6})?$/

function positionIn(location = '') {
  if (!LOCATION.test(location)) return undefined
  const [longitude = NaN, latitude = NaN] = location.split(',').map(Number)
  return { longitude, latitude }
}

mapRoutes.get('/v3/geocode/regeo', (c) => {
  const { key, location } = c.req.query()
  const position = positionIn(location)
  if (key !== KEY || !position) return c.json(REFUSAL)
  const [nearest] = placesNear(position, NEARBY)
  const formatted_address = [...Object.values(DISTRICT), nearest?.address, nearest?.name].join('')
  return c.json({ status: '1', regeocode: { formatted_address } })
})

/** The first page of those whose name or address holds the keyword. */
function found(places: MapPlace[], { keywords = '', offset }: Record<string, string>) {
  const { pname, cityname, adname } = DISTRICT
  const pois = places
    .filter(({ name, address }) => [pname, cityname, adname, address, name].join('').includes(keywords))
    .slice(0, Number(offset))
    .map(({ name, address, longitude, latitude }) => ({
      name,
      address,
      ...DISTRICT,
      location: `${longitude.toFixed(6)},${latitude.toFixed(6)}`,
    }))
  return { status: '1', pois }
}

mapRoutes.get('/v3/place/around', (c) => {
  const query = c.req.query()
  const position = positionIn(query.location)
  if (query.key !== KEY || !position) return c.json(REFUSAL)
  return c.json(found(placesNear(position, Number(query.radius)), query))
})

mapRoutes.get('/v3/place/text', (c) => {
  const query = c.req.query()
  return c.json(query.key === KEY ? found(MAP_PLACES, query) : REFUSAL)
})
