// The requests of the storage's client: one PUT for a small file, else begin, parts and completion.
import { createHash, randomUUID } from 'node:crypto'
import { MINUTE } from '../../src/lib/time.ts'
import { BUCKET_NAME, checkKey, checkSignature, StorageRefusal, type Bucket } from './bucket.ts'

const SMALLEST_PART = 100 * 1024
const GREATEST_SKEW = 15 * MINUTE

export const etagOf = (content: Buffer) =>
  `"${createHash('md5').update(content).digest('hex').toUpperCase()}"`

export function checkRequest(bucket: Bucket, { method, headers, url }: Request, key: string): void {
  const header = (name: string) => headers.get(name) ?? ''
  const ownHeaders = [...headers].filter(([name]) => name.startsWith('x-oss-')).map((pair) => pair.join(':'))
  const query = [...new URL(url).searchParams]
    .sort()
    .map(([name, value]) => (value ? `${name}=${value}` : name))
  const resource = `/${BUCKET_NAME}/${key}${query.length > 0 ? '?' : ''}${query.join('&')}`
  const lines = [
    method,
    header('content-md5'),
    header('content-type'),
    header('x-oss-date'),
    ...ownHeaders,
    resource,
  ]
  const [, accessKeyId, signature] = /^OSS (.+):(.+)$/.exec(header('authorization')) ?? []

  checkSignature(bucket, {
    accessKeyId,
    signature,
    stsToken: header('x-oss-security-token'),
    text: lines.join('\n'),
  })
  if (!(Math.abs(Date.parse(header('x-oss-date')) - Date.now()) <= GREATEST_SKEW))
    throw new StorageRefusal(403, 'RequestTimeTooSkewed', 'The clock is too far off.')
  checkKey(key)
}

export function beginUpload(bucket: Bucket, key: string, type: string): string {
  const uploadId = randomUUID()
  bucket.uploads.set(uploadId, { key, type, parts: new Map() })
  return uploadId
}

export function findUpload(bucket: Bucket, key: string, uploadId = '') {
  const upload = bucket.uploads.get(uploadId)
  if (upload?.key !== key) throw new StorageRefusal(404, 'NoSuchUpload', 'The upload is unknown.')
  return upload
}

/** Joins the parts that `xml` lists, and gives the object's content. */
export function completeUpload(bucket: Bucket, key: string, uploadId: string, xml: string): Buffer {
  const { parts, type } = findUpload(bucket, key, uploadId)
  const listed = [...xml.matchAll(/<PartNumber>(\d+)<\/PartNumber>\s*<ETag>([^<]*)</g)]
  const contents = listed.map(([, number, etag], index) => {
    const part = parts.get(Number(number))
    if (!part || etagOf(part) !== etag)
      throw new StorageRefusal(400, 'InvalidPart', 'A part has not arrived.')
    if (index > 0 && Number(number) <= Number(listed[index - 1]?.[1]))
      throw new StorageRefusal(400, 'InvalidPartOrder', 'The parts are out of order.')
    if (index < listed.length - 1 && part.length < SMALLEST_PART)
      throw new StorageRefusal(400, 'EntityTooSmall', 'Only the last part may be this small.')
    return part
  })
  if (contents.length === 0) throw new StorageRefusal(400, 'MalformedXML', 'No part is listed.')
  const content = Buffer.concat(contents)
  bucket.objects.set(key, { content, type })
  bucket.uploads.delete(uploadId)
  return content
}
