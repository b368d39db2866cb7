import { expect, test, vi } from 'vitest'
import { browserDevice } from './browser'

test.each([
  ['in Beijing', [116.481499, 39.990475], [116.487586, 39.991754]],
  ['abroad', [2.294481, 48.85837], [2.294481, 48.85837]],
])(
  'the position of a browser %s becomes that of a Chinese map',
  async (_, [longitude, latitude], expected) => {
    vi.stubGlobal('quenvoroSettings', {
      appEnv: { APP_ENV: 'production' },
      demoPosition: { latitude: 1, longitude: 1 },
    })
    const getCurrentPosition = (tell: PositionCallback) =>
      tell({ coords: { longitude, latitude } } as GeolocationPosition)
    vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
    const found = await browserDevice.getPosition()
    expect([found.longitude, found.latitude].map((degrees) => Number(degrees.toFixed(6)))).toEqual(expected)
  },
)
