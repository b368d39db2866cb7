import type { Plugin } from 'postcss'

// Quoted texts and addresses are matched too, so that what stands inside them is passed over.
const LENGTH = /"[^"]*"|'[^']*'|url\([^)]*\)|(?<![\w.-])(-?\d*\.?\d+)(rpx|px)\b/g

/** Turns `32rpx` into a share of the column's width. Vant's pixels count as 2rpx, except its hairlines. */
export function rpx(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Once(root) {
      const isVant = /node_modules[\\/]vant[\\/]/.test(root.source?.input.file ?? '')
      root.walkDecls((declaration) => {
        declaration.value = declaration.value.replace(LENGTH, (text, size?: string, unit?: string) => {
          if (unit === 'rpx') return `calc(${Number(size)} * var(--rpx))`
          if (isVant && Math.abs(Number(size)) > 1) return `calc(${Number(size) * 2} * var(--rpx))`
          return text
        })
      })
    },
  }
}
