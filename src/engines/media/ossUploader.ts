import { fetchStsCredentials, RequestFailure, type UploadedFile } from '@/server'
import { sendForm, settings, showToast } from '@/shell'
import { compressFile } from './compressFile'
import { bucketUrl, joinUrl, objectKey } from './objectKey'
import { largestSize, signedForm } from './signedForm'

export const UPLOAD_FAILED = '上传失败，请重试'

/** The file itself is at fault. The user reads why. */
class FileFault extends Error {}

/** Failures of the app's own, not of the network or the storage. */
let exceptions = 0

async function upload(file: File, folder: string, signal?: AbortSignal): Promise<UploadedFile> {
  const content = await compressFile(file).catch(() => {
    throw new FileFault('文件错误:请重试')
  })
  // The storage would refuse it only after all of it has been sent.
  if (content.size > largestSize())
    throw new FileFault(`单个文件请勿超过${Math.floor(largestSize() / 1024 / 1024)}MB`)
  const credentials = await fetchStsCredentials()
  signal?.throwIfAborted()

  const key = objectKey(folder, file.name)
  const answer = await sendForm(bucketUrl(), signedForm(key, content, credentials), signal)
  if (answer.errMsg !== undefined) throw new RequestFailure(answer, false)
  if (answer.statusCode !== 200)
    throw new RequestFailure({ errMsg: `上传错误:${JSON.stringify(answer)}` }, false)
  return { url: joinUrl(bucketUrl(), key), bucket: settings().ossConfig.bucket, name: key, size: file.size }
}

function failureText(error: unknown): string {
  if (error instanceof FileFault) return error.message
  if (error instanceof RequestFailure) return UPLOAD_FAILED
  reportError(error)
  exceptions = (exceptions + 1) % 4
  return exceptions === 0 ? '已经上传失败多次，请联系管理员' : UPLOAD_FAILED
}

/**
 * Puts a file into the bucket, a picture recompressed. `folder` is the company's id, "head" or "opinion".
 * A failure is shown here and rejects as a handled `RequestFailure`; an abort rejects silently.
 */
export async function ossUploader(file: File, folder: string, signal?: AbortSignal): Promise<UploadedFile> {
  try {
    return await upload(file, folder, signal)
  } catch (error) {
    if (!signal?.aborted) showToast(failureText(error), { duration: 3000 })
    throw new RequestFailure({ errMsg: error instanceof Error ? error.message : undefined }, true)
  }
}
