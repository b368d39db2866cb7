import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Plugin } from 'vite'

const FONT_MODULE = 'vant-icon-font.css'
const FONT_FACE = /@font-face\{[^}]*\}/
const OUTSIDE_FALLBACK = /,url\(\/\/[^)]*\) format\("woff"\)/

/**
 * Vant's icon font would be two thirds of the styles that the first page waits for, and that page shows none
 * of its icons. This moves the font into a style sheet of its own, which `main.ts` fetches afterwards.
 */
export function vantIconFont(): Plugin {
  const iconStyles = () =>
    readFileSync(createRequire(import.meta.url).resolve('vant/es/icon/index.css'), 'utf8')
  return {
    name: 'vant-icon-font',
    enforce: 'pre',
    resolveId: (id) => (id === FONT_MODULE ? `/${FONT_MODULE}` : undefined),
    load(id) {
      if (id === `/${FONT_MODULE}`) return FONT_FACE.exec(iconStyles())?.[0].replace(OUTSIDE_FALLBACK, '')
      return id.endsWith('/vant/es/icon/index.css') ? iconStyles().replace(FONT_FACE, '') : undefined
    },
  }
}
