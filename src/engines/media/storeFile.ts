import { commonApi, isRefusal, isUnshownFailure, type FileRegistration, type StoredFile } from '@/server'
import { showToast } from '@/shell'
import { ossUploader, UPLOAD_FAILED } from './ossUploader'

interface StoreOptions extends Pick<FileRegistration, 'no_company'> {
  /** The company's id, "head" for an avatar, or "opinion" for feedback, licences and clock-in pictures. */
  folder: string
  /** Tells the server of the uploaded file. The default needs a signed-in user. */
  register?: (file: FileRegistration) => Promise<{ data: StoredFile }>
  signal?: AbortSignal
}

async function registerOwn(file: FileRegistration) {
  try {
    return await commonApi.api_file_save(file, { loading: false, noErrTip: true })
  } catch (error) {
    if (!isUnshownFailure(error)) throw error
    showToast(isRefusal(error) ? error.message : UPLOAD_FAILED, { duration: 3000 })
    throw error.asHandled()
  }
}

/** Uploads a file and registers it with the server. A failure has been shown when it rejects. */
export async function storeFile(
  file: File,
  { folder, no_company, register = registerOwn, signal }: StoreOptions,
): Promise<StoredFile> {
  const uploaded = await ossUploader(file, folder, signal)
  return (await register({ ...uploaded, no_company })).data
}
