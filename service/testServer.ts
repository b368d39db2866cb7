// A built app and a world of its own on a free port. Only here can the service be told to misbehave.
import { once } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { getRequestListener, type HttpBindings } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono, type Context } from 'hono'
import type { ResponseEnvelope } from '@/server/types'
import { createService, SERVICE_ROOT } from './app.ts'
import { BUCKET_ROOT } from './bucket/routes.ts'
import { readFields } from './call.ts'
import { createWorld } from './createWorld.ts'
import { loosen, type Looseness } from './loose.ts'
import { acceptSockets } from './socket.ts'

const HOST = '127.0.0.1'

interface SeenRequest {
  /** The prefix of the server that was asked, such as "other". */
  server: string
  path: string
  token: string
  fields: unknown
}

export interface Fault {
  /** The answer waits for so many ms, or for this promise. */
  delay?: number | Promise<unknown>
  refuse?: { code: number; msg: string; data?: unknown }
  /** The answer is no JSON. */
  garble?: true
  /** The connection breaks, after half an answer or before any. A browser may then quietly ask again. */
  drop?: true | 'unanswered'
  /** The request takes effect first. Otherwise it takes effect after a delay, and not at all with the rest. */
  afterEffect?: true
}

function breakOff(response: ServerResponse, when: Fault['drop']): Response {
  if (when === 'unanswered') response.destroy()
  else response.writeHead(200, { 'Content-Length': 1000 }).write('{', () => response.destroy())
  return RESPONSE_ALREADY_SENT
}

function wait(delay: Fault['delay']): Promise<unknown> | undefined {
  return typeof delay === 'number' ? new Promise((resolve) => setTimeout(resolve, delay)) : delay
}

/**
 * On a phone the app comes from the phone, so its servers have another origin. Another `appHost` plays that. The `style` tells
 * how loosely the service writes its answers.
 */
export async function startTestServer(builtApp: string, appHost = HOST, style: readonly Looseness[] = []) {
  if (!existsSync(join(builtApp, 'index.html')))
    throw new Error(`${builtApp} holds no app. "npm run test:browser" builds it first.`)
  const world = { ...createWorld(), sendSms: () => undefined }
  const service = createService(world)
  const seen: SeenRequest[] = []
  const faults: { path: string; fault: Fault }[] = []

  const address = (host: string) => `http://${host}:${(server.address() as AddressInfo).port}/`

  function takeFault(path: string): Fault {
    const index = faults.findIndex((planned) => planned.path === path)
    return (index < 0 ? undefined : faults.splice(index, 1)[0]?.fault) ?? {}
  }

  async function loosened(response: Response, path: string): Promise<Response> {
    if (!style.length || !response.headers.get('Content-Type')?.includes('json')) return response
    const { data, ...envelope } = (await response.json()) as Partial<ResponseEnvelope>
    return Response.json({ ...envelope, data: loosen(data, path, style) }, response)
  }

  async function answer(c: Context<{ Bindings: HttpBindings }>, server: string, path: string) {
    // What a browser asks by itself before a request to another origin.
    if (c.req.method === 'OPTIONS') return service.fetch(c.req.raw)
    const body = /GET|HEAD/.test(c.req.method) ? undefined : await c.req.arrayBuffer()
    const request = () => new Request(c.req.url, { method: c.req.method, headers: c.req.header(), body })
    seen.push({ server, path, token: c.req.header('token') ?? '', fields: await readFields(request()) })

    const { delay, refuse, garble, drop, afterEffect } = takeFault(path)
    const takeEffect = async () => loosened(await service.fetch(request()), path)
    const early = afterEffect && (await takeEffect())
    await wait(delay)
    c.header('Access-Control-Allow-Origin', '*')
    if (refuse) return c.json({ data: null, ...refuse }, server === 'bucket' ? 403 : 200)
    if (garble) return c.html('<h1>502 Bad Gateway</h1>', 502)
    if (drop) return breakOff(c.env.outgoing, drop)
    return early ?? takeEffect()
  }

  const app = new Hono<{ Bindings: HttpBindings }>()
  app.all(`${SERVICE_ROOT}/:server/:path{.+}`, (c) =>
    answer(c, c.req.param('server'), `/${c.req.param('path')}`),
  )
  // Keys cannot be foreseen, so the bucket's requests go by their method: "bucket PUT".
  app.all(`${BUCKET_ROOT}/*`, (c) => answer(c, 'bucket', `bucket ${c.req.method}`))
  if (appHost !== HOST)
    app.get('/settings.js', (c) => {
      const settings = readFileSync(join(builtApp, 'settings.js'), 'utf8')
      return c.body(settings.replaceAll("'/", `'${address(HOST)}`), 200, {
        'Content-Type': 'text/javascript',
      })
    })
  // As docs/settings.md asks of every server.
  app.use('/assets/*', async (c, next) => {
    await next()
    if (c.res.ok) c.header('Cache-Control', 'max-age=31536000')
  })
  app.use(serveStatic({ root: builtApp }))

  const listener = getRequestListener(app.fetch, { overrideGlobalObjects: false })
  const server = createServer((request, response) => void listener(request, response)).listen(0, HOST)
  server.on('upgrade', acceptSockets(world, style))
  await once(server, 'listening')

  return {
    /** Where the app is. */
    url: address(appHost),
    world,
    /** The requests to a path so far. */
    requests: (path: string) => seen.filter((request) => request.path === path),
    /** Spoils the next request to a path. */
    spoil: (path: string, fault: Fault) => void faults.push({ path, fault }),
    close() {
      for (const socket of world.sockets) socket.cut()
      server.close()
      server.closeAllConnections()
    },
  }
}

export type TestServer = Awaited<ReturnType<typeof startTestServer>>
