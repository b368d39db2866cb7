import { storeFile, useUploads } from '@/engines/media'
import type { StoredFile } from '@/server'

/** Uploads for a company that may not exist yet. */
export function useCompanyPictures(take: (picture: StoredFile) => unknown) {
  return useUploads(
    async (file, signal) => take(await storeFile(file, { folder: 'opinion', no_company: 1, signal })),
    '上传中',
  )
}
