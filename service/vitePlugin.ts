import { getRequestListener } from '@hono/node-server'
import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { createService, isForService } from './app.ts'
import { createWorld, describeAccounts } from './createWorld.ts'
import { acceptSockets } from './socket.ts'

function mount(server: ViteDevServer | PreviewServer): void {
  const world = createWorld()
  const answer = getRequestListener(createService(world).fetch, { overrideGlobalObjects: false })
  server.httpServer?.on('upgrade', acceptSockets(world))
  server.middlewares.use((request, response, next) => {
    if (isForService(request.url ?? '')) void answer(request, response)
    else next()
  })

  // Also after a change of the service, which gives the pages without an account other addresses.
  server.httpServer?.once('listening', () => {
    console.log(describeAccounts(world))
  })
}

/** Serves the local service on the app's own port, in development and in preview. */
export function localService(): Plugin {
  return { name: 'local-service', configureServer: mount, configurePreviewServer: mount }
}
