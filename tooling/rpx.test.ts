// @vitest-environment node
import postcss from 'postcss'
import { expect, test } from 'vitest'
import { rpx } from './rpx.ts'

test.each([
  ['src/a.css', '0 -12rpx .5rpx 4px', '0 calc(-12 * var(--rpx)) calc(0.5 * var(--rpx)) 4px'],
  ['node_modules/vant/a.css', '16px 1px', 'calc(32 * var(--rpx)) 1px'],
  [
    'node_modules/vant/a.css',
    'url(data:font/woff2;base64,A+9px/) "2rpx"',
    'url(data:font/woff2;base64,A+9px/) "2rpx"',
  ],
])('in %s, %s', (from, value, result) => {
  expect(postcss([rpx()]).process(`a{b:${value}}`, { from }).css).toBe(`a{b:${result}}`)
})
