import { commonApi, type FileRegistration, type StoredFile } from '@/server'
import { ossUploader } from './ossUploader'

export interface StoreOptions extends Pick<FileRegistration, 'no_company'> {
  /** The company's id, "head" for an avatar, or "opinion" for feedback, licences and clock-in pictures. */
  folder: string
  signal?: AbortSignal
}

export interface NamedFile extends StoredFile {
  type: 'pic' | 'video'
  /** The name that the file was chosen under. */
  title: string
}

/** Uploads a file and registers it with the server. A failure has been shown when it rejects. */
export async function storeFile(
  file: File,
  { folder, no_company, signal }: StoreOptions,
): Promise<NamedFile> {
  const uploaded = await ossUploader(file, folder, signal)
  const { data } = await commonApi.api_file_save({ ...uploaded, no_company }, { loading: false })
  return { ...data, type: file.type.startsWith('video/') ? 'video' : 'pic', title: file.name }
}
