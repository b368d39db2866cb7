import { expect, test } from 'vitest'
import { mergeConfig, type ClockConfig } from './clockConfig'

const config = (own: Partial<ClockConfig>): ClockConfig => ({
  normal_hour: '8',
  offset: 50,
  enable_gps: 1,
  longitude: 120,
  latitude: 30,
  address: '云杉路',
  title: '南门',
  wx_code: '',
  ...own,
})

test('a place that two people have set is never made up of both', () => {
  const own = config({ longitude: 121, normal_hour: '9' })
  const present = config({ latitude: 31, title: '北门', offset: 200 })
  const [moved, widened] = [
    { longitude: 121, latitude: 30, title: '南门' },
    { normal_hour: '9', offset: 200 },
  ]
  expect(mergeConfig({ loaded: config({}), own, present })).toEqual(config({ ...moved, ...widened }))
  expect(mergeConfig({ loaded: config({}), own: config({ normal_hour: '9' }), present })).toMatchObject({
    latitude: 31,
    title: '北门',
    normal_hour: '9',
  })
})
