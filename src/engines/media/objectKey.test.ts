import { expect, test, vi } from 'vitest'
import { joinUrl, objectKey } from './objectKey'

test.each([
  ['现场 照片.png', '现场 照片.png'],
  ['1#楼?50%.pdf', '1_楼_50_.pdf'],
  ['..\\../a\n\u007f.txt ', '.._.._a__.txt_'],
])('the key for %j ends in %j', (name, ending) => {
  vi.setSystemTime(new Date('2024/01/31 23:00'))
  expect(/^flow\/5\/202401\/\d{14,15}(.*)$/.exec(objectKey('5', `x${name}`))?.[1]).toBe(`x${ending}`)
})

test('keys made in one millisecond, or after the clock went back, differ', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0)
  const keys = ['10:00', '10:00', '09:00'].map((time) => {
    vi.setSystemTime(new Date(`2030/01/01 ${time}`))
    return objectKey('5', '.png')
  })
  expect(keys).toEqual([...new Set(keys)].sort())
})

test.each(['https://bucket.com', 'https://bucket.com/'])('%s and a key meet at one slash', (address) => {
  expect([joinUrl(address, 'flow/a'), joinUrl(address, '/flow/a')]).toEqual(
    Array(2).fill('https://bucket.com/flow/a'),
  )
})
