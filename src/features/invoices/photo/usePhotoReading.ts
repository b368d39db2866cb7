import { ossUploader, useCrop, useUploads } from '@/engines/media'
import { useCaller } from '@/store'

/** Takes a picture of a `KwCamera` through the cropper and the storage to the server, and on what that has `read` in it. */
export function usePhotoReading<Found>(
  read: (url: string) => Promise<{ data: Found }>,
  onRead: (found: Found, url: string) => unknown,
) {
  const { company_id } = useCaller()

  const { upload } = useUploads(async (picture, signal) => {
    const { url } = await ossUploader(picture, company_id, signal)
    const { data } = await read(url)
    if (!signal.aborted) onRead(data, url)
  }, '正在上传中...')

  return useCrop((...pictures) => upload(pictures))
}
