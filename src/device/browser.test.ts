import { beforeEach, expect, test, vi } from 'vitest'
import { delay, SECOND } from '@/lib'
import { browserDevice } from './browser'

beforeEach(() =>
  vi.stubGlobal('quenvoroSettings', {
    appEnv: { APP_API: 'https://api.test', APP_ENV: 'development' },
    demoPosition: { latitude: 1, longitude: 1 },
  }),
)

test.each([
  ['in Beijing', [116.481499, 39.990475], [116.487586, 39.991754]],
  ['abroad', [2.294481, 48.85837], [2.294481, 48.85837]],
])(
  'the position of a browser %s becomes that of a Chinese map',
  async (_, [longitude, latitude], expected) => {
    const getCurrentPosition = (tell: PositionCallback) =>
      tell({ coords: { longitude, latitude } } as GeolocationPosition)
    vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
    const found = await browserDevice.getPosition()
    expect([found.longitude, found.latitude].map((degrees) => Number(degrees.toFixed(6)))).toEqual(expected)
  },
)

test('a phone that needs 25 seconds to find its position has that time', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('GeolocationPositionError', { PERMISSION_DENIED: 1 })
  const coords = { longitude: 2, latitude: 48 }
  const getCurrentPosition = (
    ...[tell, fail, { timeout = 0 } = {}]: Parameters<Geolocation['getCurrentPosition']>
  ) => {
    void delay(25 * SECOND).then(() => tell({ coords } as GeolocationPosition))
    void delay(timeout).then(() => fail?.({ code: 3 } as GeolocationPositionError))
  }
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  const found = browserDevice.getPosition().catch(() => undefined)
  await vi.advanceTimersByTimeAsync(25 * SECOND)
  expect(await found).toEqual(coords)
})
