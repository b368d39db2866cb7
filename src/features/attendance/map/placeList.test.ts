import { expect, test } from 'vitest'
import type { FoundPlace } from '@/device'
import { keepFirst } from './placeList'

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
