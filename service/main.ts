// The local service alone, for an app that is served from somewhere else.
import { serve } from '@hono/node-server'
import { createService, SERVICE_ROOT } from './app.ts'
import { createWorld, describeAccounts } from './createWorld.ts'
import { acceptSockets } from './socket.ts'

const { HOST: hostname = '127.0.0.1', PORT = '5180' } = process.env

const world = createWorld()

const server = serve({ fetch: createService(world).fetch, hostname, port: Number(PORT) }, ({ port }) => {
  console.log(`\n  Local service: http://${hostname}:${port}${SERVICE_ROOT}\n${describeAccounts(world)}`)
})
server.on('upgrade', acceptSockets(world))
