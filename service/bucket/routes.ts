// The object storage. Everybody may read it; only signed requests write.
import { Hono, type Context } from 'hono'
import { cors } from 'hono/cors'
import { html } from 'hono/html'
import { BUCKET_NAME, StorageRefusal, type Bucket, type StoredObject } from './bucket.ts'
import { takeForm } from './formUpload.ts'
import { beginUpload, checkRequest, completeUpload, etagOf, findUpload } from './partUpload.ts'

export const BUCKET_ROOT = `/${BUCKET_NAME}`

const VIDEO_STILL =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 9"><path d="M0 0h16v9H0z" fill="#9dbff8"/><path d="M2 9V5h3V3h3v6zM10 9V4h3v5z" fill="#5a86cf"/></svg>'

const keyOf = ({ req }: Context) =>
  decodeURIComponent(new URL(req.url).pathname.slice(BUCKET_ROOT.length + 1))

function xml(c: Context, root: string, fields: Record<string, string>, status: 200 | 400 | 403 | 404 = 200) {
  const elements = Object.entries(fields).map(([name, text]) => html`<${name}>${text}</${name}>`)
  const body = `<?xml version="1.0" encoding="UTF-8"?><${root}>${(elements as string[]).join('')}</${root}>`
  return c.body(body, status, { 'Content-Type': 'application/xml' })
}

function serve(c: Context, { content, type }: StoredObject) {
  c.header('Content-Type', type || 'application/octet-stream')
  c.header('Accept-Ranges', 'bytes')
  // This bucket shares the app's origin, where an uploaded page must not run.
  if (/html|xml/.test(type)) c.header('Content-Disposition', 'attachment')
  // Safari plays only what it can fetch in pieces.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
  if (!from || Number(from) >= content.length) return c.body(content)
  const piece = content.subarray(Number(from), to ? Number(to) + 1 : undefined)
  return c.body(piece, 206, {
    'Content-Range': `bytes ${from}-${Number(from) + piece.length - 1}/${content.length}`,
  })
}

export function bucketRoutes(bucket: Bucket) {
  const app = new Hono()
  app.use(cors({ exposeHeaders: ['etag'] }))

  app.post('/', async (c) => c.body(null, await takeForm(bucket, await c.req.formData())))

  app.get('/*', (c) => {
    const object = bucket.objects.get(keyOf(c))
    if (!object) throw new StorageRefusal(404, 'NoSuchKey', 'No such object.')
    // Any picture stands in for a video's still, and a picture for its own thumbnail.
    const isStill = c.req.query('x-oss-process')?.startsWith('video/snapshot')
    return isStill ? c.body(VIDEO_STILL, 200, { 'Content-Type': 'image/svg+xml' }) : serve(c, object)
  })

  app.put('/*', async (c) => {
    const key = keyOf(c)
    const { uploadId, partNumber } = c.req.query()
    checkRequest(bucket, c.req.raw, key)
    const content = Buffer.from(await c.req.arrayBuffer())
    if (partNumber) findUpload(bucket, key, uploadId).parts.set(Number(partNumber), content)
    else bucket.objects.set(key, { content, type: c.req.header('content-type') ?? '' })
    return c.body(null, 200, { ETag: etagOf(content) })
  })

  app.post('/*', async (c) => {
    const key = keyOf(c)
    const { uploads, uploadId = '' } = c.req.query()
    checkRequest(bucket, c.req.raw, key)
    const object = { Bucket: BUCKET_NAME, Key: key }
    if (uploads !== undefined) {
      const UploadId = beginUpload(bucket, key, c.req.header('content-type') ?? '')
      return xml(c, 'InitiateMultipartUploadResult', { ...object, UploadId })
    }
    const ETag = etagOf(completeUpload(bucket, key, uploadId, await c.req.text()))
    c.header('ETag', ETag)
    return xml(c, 'CompleteMultipartUploadResult', { ...object, ETag })
  })

  app.onError((error, c) => {
    const { status, code } =
      error instanceof StorageRefusal ? error : ({ status: 400, code: 'InvalidArgument' } as const)
    return xml(
      c,
      'Error',
      { Code: code, Message: error.message, ServerTime: new Date().toISOString() },
      status,
    )
  })
  return app
}
