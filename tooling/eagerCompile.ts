import type { Plugin } from 'vite'

/** Has Chromium compile the first script and the main page's in the background while they arrive, not as they run. */
export function eagerCompile(): Plugin {
  return {
    name: 'eager-compile',
    generateBundle: {
      // The hint counts only in the very first line, and Vite puts a line of its own there late.
      order: 'post',
      handler(_options, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && (file.isEntry || file.name === 'main-page'))
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
        }
      },
    },
  }
}
