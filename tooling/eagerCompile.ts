import type { Plugin } from 'vite'

/** Has Chromium compile the scripts of the start, the main page and the forms as they arrive, in the background, and not as they run. */
export function eagerCompile(): Plugin {
  return {
    name: 'eager-compile',
    generateBundle: {
      // The hint counts only in the very first line, and Vite puts a line of its own there late.
      order: 'post',
      handler(_options, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && (file.isEntry || /^(main-page|form|interpreter)$/.test(file.name)))
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
        }
      },
    },
  }
}
