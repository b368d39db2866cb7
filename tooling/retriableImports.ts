import type { Plugin } from 'vite'

const HELPER = 'export const __vitePreload ='

/** Lets the app fetch the files of each import itself, before the browser does (`src/lib/scriptFiles.ts`). */
export function retriableImports(): Plugin {
  let built: object = {}
  return {
    name: 'retriable-imports',
    apply: 'build',
    // Only then does `generateBundle` see which scripts remain.
    enforce: 'post',
    config: () => ({
      build: {
        modulePreload: {
          // Vite names no file to an import that needs just one. An import of styles alone has no script.
          resolveDependencies: (file, files, { hostType }) =>
            hostType === 'js' && file in built ? [...new Set([file, ...files])] : files,
        },
      },
    }),
    generateBundle: (_, bundle) => void (built = bundle),
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        if (!code.includes(HELPER)) this.error('Vite has changed the helper that its imports go through')
        return `import { fetchScripts } from '@/lib/scriptFiles'
${code.replace(HELPER, 'const preload =')}
export const __vitePreload = (load, files = [], importer) =>
  fetchScripts(files, importer).then(() => preload(load, files, importer))`
      },
    },
  }
}
