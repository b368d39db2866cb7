// How the attachments of a form go up: in parts, through the storage service's own client.
import type OSS from 'ali-oss'
import { fetchStsCredentials, type UploadedFile } from '@/server'
import { followReturns, NETWORK_TIMEOUT, whenWorthRetrying } from '@/shell'
import { redrawPicture } from '@/widgets'
import { extensionOf } from './fileKinds'
import { bucketUrl, keyFolder, objectKey } from './objectKey'

/** What `api_file_save` takes for an attachment. */
export interface LocalUploadResult extends UploadedFile {
  etag: string
  originalName: string
}

interface Watcher {
  signal: AbortSignal
  /** From 0 to 1. */
  onProgress: (fraction: number) => void
}

/** As small as the storage takes them, and few at a time, so that each part beats the time-out on a slow network. */
const PARTS = { partSize: 100 * 1024, parallel: 2 }
const REDRAWN_TYPES = ['image/jpeg', 'image/png', 'image/gif']

/** For other extensions the client picks the type. */
const CONTENT_TYPES: Partial<Record<string, string>> = {
  '.bmp': 'image/bmp',
  '.gif': 'image/gif',
  '.jpeg': 'image/jpg',
  '.jpg': 'image/jpg',
  '.png': 'image/jpg',
  '.html': 'text/html',
  '.txt': 'text/plain',
  '.vsd': 'application/vnd.visio',
  '.pptx': 'application/vnd.ms-powerpoint',
  '.ppt': 'application/vnd.ms-powerpoint',
  '.docx': 'application/msword',
  '.doc': 'application/msword',
  '.xml': 'text/xml',
}

/** The uploads that have begun, with the parts that have arrived. Once an upload is cut off, the next try sends the others. */
const beginnings = new WeakMap<File, OSS.Checkpoint>()

const fetchClient = () => import('ali-oss')

/** For as long as the user is choosing a file: the client is larger than most photos, and would else come before the first one. */
export const prepareUpload = () => void fetchClient().catch(() => undefined)

async function connect(): Promise<{ client: OSS; bucket: string }> {
  const [{ default: Client }, credentials] = await Promise.all([fetchClient(), fetchStsCredentials()])
  const { origin, pathname } = new URL(bucketUrl())
  // A bucket that has no host of its own, like the local service's, is named in the path.
  const place = pathname === '/' ? { secure: true } : { endpoint: origin, sldEnable: true }
  const options = { ...credentials, ...place, timeout: NETWORK_TIMEOUT, refreshSTSToken: fetchStsCredentials }
  return { client: new Client(options), bucket: credentials.bucket }
}

/** The app is back after a time in which the phone may have cut off the upload. */
const whenBack = () =>
  new Promise<undefined>((resolve) => {
    const end = followReturns((isCutOff) => {
      if (!isCutOff) return
      end()
      resolve(undefined)
    })
  })

async function shrink(file: File): Promise<File> {
  if (!REDRAWN_TYPES.includes(file.type)) return file
  return (await redrawPicture(file, { fit: 'reduced', quality: 0.7 })) ?? file
}

export async function uploadInParts(
  file: File,
  companyId: string,
  watcher: Watcher,
): Promise<LocalUploadResult> {
  const begun = beginnings.get(file)
  const content = begun ? (begun.file as File) : await shrink(file)
  const { client, bucket } = await connect()
  watcher.signal.throwIfAborted()

  const extension = extensionOf(file.name)
  const key = begun?.name ?? objectKey(companyId, extension)
  const cancel = () => client.cancel()
  watcher.signal.addEventListener('abort', cancel)
  try {
    const sending = client.multipartUpload(key, content, {
      ...PARTS,
      mime: CONTENT_TYPES[extension],
      checkpoint: begun,
      progress(fraction: number, latest?: OSS.Checkpoint) {
        // Kept at once: after Back, a part that is on its way may hold up the client's end for a minute.
        if (latest) beginnings.set(file, latest)
        watcher.onProgress(fraction)
      },
    })
    const sent = await Promise.race([sending, whenBack()])
    if (sent) {
      const { etag, res } = sent
      beginnings.delete(file)
      const [address = ''] = (res as { requestUrls?: string[] }).requestUrls ?? []
      const url = address.replace(/\?.*/s, '')
      return {
        url,
        bucket,
        name: key,
        size: content.size,
        etag,
        originalName: keyFolder(companyId) + file.name,
      }
    }
    cancel()
  } catch (error) {
    if (watcher.signal.aborted || (error as { status: number }).status < 0) throw error
    beginnings.delete(file)
    // The storage no longer knows an upload that it has completed, though its answer was lost.
    if (begun) return await uploadInParts(file, companyId, watcher)
    throw error
  } finally {
    watcher.signal.removeEventListener('abort', cancel)
  }
  // A locked phone has cut off the parts that were on their way, and the client would learn of that a minute later.
  await whenWorthRetrying(0)
  return uploadInParts(file, companyId, watcher)
}
