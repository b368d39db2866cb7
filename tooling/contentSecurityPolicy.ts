import type { Plugin } from 'vite'

// Forms' scripts run in an interpreter that is compiled to WebAssembly. Safari before 16 only runs that where a page may also turn
// texts into scripts. `public/boot.js` forbids this to all others.
const POLICY = "script-src 'self' 'unsafe-eval'; object-src 'none'; base-uri 'none'; form-action 'none'"

/** The built page runs its own script files and nothing else, whichever web server hands it out. */
export function contentSecurityPolicy(): Plugin {
  return {
    name: 'content-security-policy',
    apply: 'build',
    transformIndexHtml: () => [
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content: POLICY },
        injectTo: 'head-prepend',
      },
    ],
  }
}
