import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const VANT_IMPORT = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g

/** Brings the styles of each control that a file imports from Vant, so that they load with that file. */
export function vantStyles(): Plugin {
  let root = ''
  return {
    name: 'vant-styles',
    configResolved(config) {
      root = config.root
    },
    transform: {
      filter: { id: { include: /\.(vue|ts)$/, exclude: /node_modules/ }, code: /from\s*['"]vant['"]/ },
      handler(code) {
        const imports = [...code.matchAll(VANT_IMPORT)]
          .flatMap(([, names = '']) => names.split(','))
          .map((name) =>
            name
              .trim()
              .replace(/\s.*/s, '')
              .replace(/\B[A-Z]/g, '-$&')
              .toLowerCase(),
          )
          .map((folder) => `vant/es/${folder}/style/index.mjs`)
          .filter((file) => existsSync(join(root, 'node_modules', file)))
          .map((file) => `import '${file}';`)
        // First, so that the file's own styles win; on the same line, so that source maps stay true.
        return { code: imports.join('') + code, map: null }
      },
    },
  }
}
