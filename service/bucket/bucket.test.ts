// @vitest-environment node
import { createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { createBucket, issueCredentials } from './bucket.ts'
import { beginUpload, completeUpload, etagOf, findUpload } from './partUpload.ts'
import { bucketRoutes } from './routes.ts'

const KEY = 'flow/11/202401/a.pdf'

async function post({ policy: policyChanges = {}, fields = {}, isExpired = false, isFileFirst = false }) {
  const bucket = createBucket()
  const { accessKeyId, accessKeySecret, stsToken } = issueCredentials(bucket)
  if (isExpired) for (const credentials of bucket.credentials.values()) credentials.endsAt = Date.now()
  const conditions = [
    ['content-length-range', 0, 5],
    ['eq', '$key', KEY],
  ]
  const policy = btoa(
    JSON.stringify({ expiration: '2100-01-01T00:00:00.000Z', conditions, ...policyChanges }),
  )
  const entries = Object.entries<string | Blob>({
    key: KEY,
    policy,
    OSSAccessKeyId: accessKeyId,
    signature: createHmac('sha1', accessKeySecret).update(policy).digest('base64'),
    'x-oss-security-token': stsToken,
    success_action_status: '200',
    ...fields,
    file: new Blob(['12345']),
  })
  const body = new FormData()
  for (const [name, value] of isFileFirst ? entries.reverse() : entries) body.append(name, value)
  const answer = await bucketRoutes(bucket).request('/', { method: 'POST', body })
  return [answer.status, /<Code>(\w+)/.exec(await answer.text())?.[1], bucket.objects.size]
}

test('a signed form is stored', async () => {
  expect(await post({})).toEqual([200, undefined, 1])
})

test.each([
  ['a wrong signature', { fields: { signature: 'AAAA' } }, 403, 'SignatureDoesNotMatch'],
  ['no security token', { fields: { 'x-oss-security-token': '' } }, 403, 'InvalidSecurityToken'],
  ['expired credentials', { isExpired: true }, 403, 'SecurityTokenExpired'],
  ['an expired policy', { policy: { expiration: '2020-01-01T00:00:00.000Z' } }, 403, 'AccessDenied'],
  ["another key than the policy's", { fields: { key: 'flow/12/b.pdf' } }, 403, 'AccessDenied'],
  ['a file too large', { policy: { conditions: [['content-length-range', 0, 4]] } }, 400, 'EntityTooLarge'],
  ['the file before its fields', { isFileFirst: true }, 400, 'InvalidArgument'],
])('a form with %s is refused', async (_case, changes, status, code) => {
  expect(await post(changes)).toEqual([status, code, 0])
})

test('an unsigned PUT is refused', async () => {
  expect((await bucketRoutes(createBucket()).request(`/${KEY}`, { method: 'PUT', body: 'x' })).status).toBe(
    403,
  )
})

test('an upload is not completed without all its parts', () => {
  const bucket = createBucket()
  const id = beginUpload(bucket, KEY, '')
  const part = Buffer.alloc(100 * 1024)
  findUpload(bucket, KEY, id).parts.set(1, part)
  const xml = [1, 2]
    .map((number) => `<PartNumber>${number}</PartNumber><ETag>${etagOf(part)}</ETag>`)
    .join('')
  expect(() => completeUpload(bucket, KEY, id, xml)).toThrow('A part has not arrived')
})
