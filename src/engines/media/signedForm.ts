// Not `crypto.subtle`, which a page served over plain http does not have.
import { hmac } from '@noble/hashes/hmac.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { HOUR } from '@/lib'
import type { StsCredentials } from '@/server'
import { settings } from '@/shell'

const utf8 = (text: string) => new TextEncoder().encode(text)
const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))

/** In bytes. */
export const largestSize = () => settings().ossConfig.maxSize ?? 128 * 1024 * 1024

/** The storage's form for one file. Its policy allows this key and no other. */
export function signedForm(key: string, file: File, credentials: StsCredentials): FormData {
  const { timeout = 87600 } = settings().ossConfig
  const ossPolicy = {
    expiration: new Date(Date.now() + timeout * HOUR).toISOString(),
    conditions: [
      ['content-length-range', 0, largestSize()],
      ['eq', '$key', key],
    ],
  }
  const policy = base64(utf8(JSON.stringify(ossPolicy)))

  const form = new FormData()
  form.append('key', key)
  form.append('policy', policy)
  form.append('OSSAccessKeyId', credentials.accessKeyId)
  form.append('signature', base64(hmac(sha1, utf8(credentials.accessKeySecret), utf8(policy))))
  form.append('x-oss-security-token', credentials.stsToken)
  form.append('success_action_status', '200')
  // The storage reads nothing that comes after the file.
  form.append('file', file)
  return form
}
