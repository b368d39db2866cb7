import { expect, test } from 'vitest'
import type { FoundPlace } from '@/device'
import { startApp } from '@/testing'
import { keepFirst, usePlaceSearch } from './usePlaceSearch'

const GATE = { title: '东门', address: '云杉路1号', latitude: 30, longitude: 120, offset: 100 }

test('a place stays chosen with another radius, though the map does not know it', async () => {
  const app = await startApp()
  const places = usePlaceSearch(GATE)
  async function answer(name = '料场', location = '120.0001,30') {
    const pois = [{ name, address: `${name}路2号`, location }]
    for (const request of app.sent.splice(0)) await request.answer(JSON.stringify({ pois }))
  }
  await answer()
  places.setRadius(300)
  await answer()
  expect(places.chosenPlace.value).toMatchObject({ name: '东门', latitude: 30, longitude: 120 })
  places.moveTo({ latitude: 30.001, longitude: 120 })
  await answer()
  expect(places.entries.value.map(({ name }) => name)).toEqual(['料场'])

  places.searchFor('车站')
  await answer('车站', '121,31')
  places.setRadius(500)
  await answer()
  expect(places.chosenPlace.value?.name).toBe('车站')
})

const place = (name: string, address: string): FoundPlace => ({
  name,
  address,
  area: '',
  latitude: 0,
  longitude: 0,
})

test.each([
  ['no address', '', [place('门卫', ''), place('料场', '云杉路2号')], ['东门', '门卫', '料场']],
  ['an address of its own', '云杉路1号', [place('料场', '云杉路2号')], ['东门', '料场']],
  [
    'the address of what was found',
    '云杉路2号',
    [place('料场', '云杉路2号'), place('西门', '云杉路3号'), place('仓库', '云杉路2号')],
    ['仓库', '西门'],
  ],
])('a kept place with %s stays first', (_, address, found, names) => {
  expect(keepFirst(place('东门', address), found).map(({ name }) => name)).toEqual(names)
})
