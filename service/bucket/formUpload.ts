import { isObject, parseJson } from '../../src/lib/checks.ts'
import { checkKey, checkSignature, StorageRefusal, type Bucket } from './bucket.ts'

type Fields = Map<string, string>

function checkCondition(condition: unknown, fields: Fields, size: number): void {
  const [rule, first, second] = Array.isArray(condition) ? (condition as unknown[]) : []
  if (rule === 'content-length-range') {
    if (size > Number(second)) throw new StorageRefusal(400, 'EntityTooLarge', 'The file is too large.')
    if (size < Number(first)) throw new StorageRefusal(400, 'EntityTooSmall', 'The file is too small.')
  } else if (rule !== 'eq') {
    throw new StorageRefusal(400, 'InvalidPolicyDocument', 'The policy has an unknown condition.')
  } else if (fields.get(String(first).slice(1)) !== second) {
    throw new StorageRefusal(403, 'AccessDenied', 'A condition of the policy failed.')
  }
}

function checkPolicy(fields: Fields, size: number): void {
  const policy = parseJson(Buffer.from(fields.get('policy') ?? '', 'base64').toString())
  if (!isObject(policy) || typeof policy.expiration !== 'string' || !Array.isArray(policy.conditions))
    throw new StorageRefusal(400, 'InvalidPolicyDocument', 'The policy cannot be read.')
  if (!(Date.parse(policy.expiration) > Date.now()))
    throw new StorageRefusal(403, 'AccessDenied', 'The policy has expired.')
  for (const condition of policy.conditions) checkCondition(condition, fields, size)
}

/** Stores the file of a signed form, and gives the status to answer with. What follows the file is not read. */
export async function takeForm(bucket: Bucket, form: FormData): Promise<200 | 204> {
  const fields: Fields = new Map()
  for (const [name, value] of form) {
    if (typeof value !== 'string') break
    fields.set(name, value)
  }
  const [key, file] = [fields.get('key'), form.get('file')]
  if (!key || !(file instanceof Blob))
    throw new StorageRefusal(400, 'InvalidArgument', 'Key and file are needed.')

  checkSignature(bucket, {
    accessKeyId: fields.get('OSSAccessKeyId'),
    stsToken: fields.get('x-oss-security-token'),
    text: fields.get('policy') ?? '',
    signature: fields.get('signature'),
  })
  checkPolicy(fields, file.size)
  checkKey(key)
  bucket.objects.set(key, { content: Buffer.from(await file.arrayBuffer()), type: file.type })
  return fields.get('success_action_status') === '200' ? 200 : 204
}
