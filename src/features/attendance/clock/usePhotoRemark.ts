import { markRaw, reactive } from 'vue'
import { storeFile, useUploads } from '@/engines/media'
import { useUnsaved } from '@/saving'
import { choosePictures } from '@/widgets'

const NOTHING = { outside_remark: '', outside_image: '' }

/** The photo and the remark that go with one punch. `PhotoRemark` draws them. */
export function usePhotoRemark() {
  const draft = reactive({ ...NOTHING })
  // A phone may end the app behind its camera.
  useUnsaved(() => draft)

  const { upload, whenUploaded, failed, runningCount } = useUploads(async (photo, signal) => {
    draft.outside_image = (await storeFile(photo, { folder: 'opinion', no_company: 1, signal })).url
  })

  /** A new photo replaces the last one, also if that could not be sent. */
  async function takePhoto(): Promise<void> {
    const photos = await choosePictures('camera', 1)
    if (photos.length > 0) failed.files.value = []
    await upload(photos)
  }

  function clear(): void {
    Object.assign(draft, NOTHING)
    failed.files.value = []
  }

  return markRaw({ draft, takePhoto, whenUploaded, failed, runningCount, clear })
}

export type PhotoRemark = ReturnType<typeof usePhotoRemark>
