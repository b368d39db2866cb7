// The local service: a small stand-in for the cloud's servers, for development, trying out and tests.
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import encodeQR from 'qr'
import type { ResponseEnvelope } from '@/server/types'
import { AREAS } from './areas/index.ts'
import { webPages } from './areas/shop/webPages.ts'
import { BUCKET_ROOT, bucketRoutes } from './bucket/routes.ts'
import { readCall, Refusal, type Answers, type Server } from './call.ts'
import { mapRoutes } from './map/routes.ts'
import type { World } from './world.ts'

export const SERVICE_ROOT = '/service'

export function isForService(url: string): boolean {
  return url.startsWith(`${SERVICE_ROOT}/`) || url.startsWith(BUCKET_ROOT)
}

/** A request that goes to the wrong server finds nothing, as in production. */
const PREFIXES: Record<Server, string[]> = {
  api: ['api', 'oss', 'application'],
  other: ['other'],
  ms: ['ms'],
  admin: ['admin'],
}

const envelope = (code: number, msg: string, data: unknown = null): ResponseEnvelope => ({ code, msg, data })

export function createService(world: World) {
  const app = new Hono()
  // Beside the servers, since the storage's client expects a bucket's name first in the path.
  app.route(BUCKET_ROOT, bucketRoutes(world.bucket))
  app.use(`${SERVICE_ROOT}/*`, cors({ allowHeaders: ['token', 'content-type'] }))
  app.route(`${SERVICE_ROOT}/map`, mapRoutes)
  app.route(SERVICE_ROOT, webPages(world))
  // What the PC console would show, for a phone to scan.
  app.get(`${SERVICE_ROOT}/console/:code`, (c) =>
    c.body(new Uint8Array(encodeQR(c.req.param('code'), 'gif', { scale: 12 })), 200, {
      'Content-Type': 'image/gif',
    }),
  )

  const allAnswers = AREAS.flatMap(({ answers }) => Object.entries<Answers>(answers))
  for (const [server, answers] of allAnswers) {
    for (const [route, handle] of Object.entries(answers)) {
      const [method = '', path = ''] = route.split(' ')
      const paths = PREFIXES[server as Server].map((prefix) => `${SERVICE_ROOT}/${prefix}${path}`)
      app.on(method, paths, async (c) => {
        const { data, msg = '请求成功' } = await handle(await readCall(world, c.req.raw))
        return c.json(envelope(1, msg, data))
      })
    }
  }

  app.notFound((c) => c.json(envelope(404, `本地服务没有这个接口：${c.req.method} ${c.req.path}`), 404))
  app.onError((error, c) => {
    if (error instanceof Refusal) return c.json(envelope(error.code, error.message, error.data))
    console.error(error)
    return c.json(envelope(500, '服务器内部错误'), 500)
  })
  return app
}
