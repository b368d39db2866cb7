// The object storage's data, and how it refuses.
import { createHmac, randomBytes } from 'node:crypto'
import type { StsCredentials } from '@/server/types'
import { HOUR } from '../../src/lib/time.ts'

export const BUCKET_NAME = 'local-bucket'

export interface StoredObject {
  content: Buffer<ArrayBuffer>
  type: string
}

export interface Bucket {
  /** By access key id. */
  credentials: Map<string, StsCredentials & { endsAt: number }>
  /** By key. */
  objects: Map<string, StoredObject>
  /** Multipart uploads that have begun, by id. */
  uploads: Map<string, { key: string; type: string; parts: Map<number, Buffer> }>
}

export const createBucket = (): Bucket => ({ credentials: new Map(), objects: new Map(), uploads: new Map() })

export class StorageRefusal extends Error {
  readonly status: 400 | 403 | 404
  readonly code: string

  constructor(status: 400 | 403 | 404, code: string, message: string) {
    super(message)
    this.status = status
    this.code = code
  }
}

export function issueCredentials(bucket: Bucket): StsCredentials {
  const secret = (bytes: number) => randomBytes(bytes).toString('hex')
  const credentials = {
    region: 'oss-cn-local',
    bucket: BUCKET_NAME,
    accessKeyId: `STS.${secret(12)}`,
    accessKeySecret: secret(22),
    stsToken: secret(48),
  }
  bucket.credentials.set(credentials.accessKeyId, { ...credentials, endsAt: Date.now() + HOUR })
  return credentials
}

interface Signed {
  accessKeyId: string | undefined
  stsToken: string | undefined
  text: string
  signature: string | undefined
}

export function checkSignature(
  bucket: Bucket,
  { accessKeyId = '', stsToken, text, signature }: Signed,
): void {
  const known = bucket.credentials.get(accessKeyId)
  if (!known) throw new StorageRefusal(403, 'InvalidAccessKeyId', 'The access key id is unknown.')
  if (stsToken !== known.stsToken)
    throw new StorageRefusal(403, 'InvalidSecurityToken', 'The token is wrong.')
  if (known.endsAt <= Date.now())
    throw new StorageRefusal(403, 'SecurityTokenExpired', 'The token has expired.')
  if (signature !== createHmac('sha1', known.accessKeySecret).update(text).digest('base64'))
    throw new StorageRefusal(403, 'SignatureDoesNotMatch', 'The signature is wrong.')
}

/** The temporary credentials reach no further than the app's own folder. */
export function checkKey(key: string): void {
  if (Buffer.byteLength(key) > 1023)
    throw new StorageRefusal(400, 'InvalidObjectName', 'The key is too long.')
  if (!key.startsWith('flow/')) throw new StorageRefusal(403, 'AccessDenied', 'The key is outside flow/.')
}
