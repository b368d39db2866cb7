import { expect, test } from 'vitest'
import { startApp } from '@/testing'
import { usePlaceSearch } from './usePlaceSearch'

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
