// The message server's socket. The session's token comes as the sub-protocol.
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import type { SocketFrame } from '@/server/types'
import { SERVICE_ROOT } from './app.ts'
import type { OpenSocket } from './areas/messages/index.ts'
import { loosen, type Looseness } from './loose.ts'
import type { World } from './world.ts'

const TOKEN_REFUSED: SocketFrame = { cmd: 'system.error', data: { code: 4001 } }

/** A listener for an HTTP server's "upgrade". It leaves other sockets, such as Vite's, alone. */
export function acceptSockets(world: World, style: readonly Looseness[] = []) {
  const server = new WebSocketServer({ noServer: true })
  const write = (frame: SocketFrame) =>
    JSON.stringify({ ...frame, data: loosen(frame.data, '/socket', style) })

  return (request: IncomingMessage, connection: Duplex, head: Buffer): void => {
    if (request.url !== `${SERVICE_ROOT}/socket`) return
    server.handleUpgrade(request, connection, head, (socket) => {
      const token = socket.protocol
      const session = world.sessions.get(token)
      socket.on('error', () => socket.terminate())
      if (!session || session.endsAt <= world.now()) {
        socket.send(write(TOKEN_REFUSED))
        socket.close()
        return
      }
      const open: OpenSocket = {
        userId: session.userId,
        token,
        send: (frame) => socket.send(write(frame)),
        cut() {
          world.sockets.delete(open)
          socket.terminate()
        },
      }
      world.sockets.add(open)
      socket.on('message', (data: Buffer) => data.toString() === 'PING' && socket.send('PONG'))
      socket.on('close', () => world.sockets.delete(open))
    })
  }
}
