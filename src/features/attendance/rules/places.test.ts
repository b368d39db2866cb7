import { expect, test } from 'vitest'
import { pointInsideCircle } from './places'

test.each([
  [100, 0.0007, true],
  [100, 0.0008, false],
  [0, 0, false],
])('a radius of %s m holds a point %s degrees off on both axes: %s', (offset, off, isInside) => {
  const place = { title: '', address: '', latitude: 30, longitude: 120, offset }
  expect(pointInsideCircle({ latitude: 30 + off, longitude: 120 - off }, place)).toBe(isInside)
})
