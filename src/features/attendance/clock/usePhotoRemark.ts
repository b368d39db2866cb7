import { markRaw, reactive } from 'vue'
import { storeFile, useUploads } from '@/engines/media'
import { choosePictures, useUnsaved } from '@/widgets'

/** The photo and the remark that go with one punch. `PhotoRemark` draws them. */
export function usePhotoRemark() {
  const draft = reactive({ outside_remark: '', outside_image: '' })
  // A phone may end the app behind its camera.
  useUnsaved(() => draft)

  const { upload, whenUploaded } = useUploads(async (file, signal) => {
    draft.outside_image = (await storeFile(file, { folder: 'opinion', no_company: 1, signal })).url
  }, '')

  return markRaw({
    draft,
    phone: async () => upload(await choosePictures('camera', 1)),
    whenUploaded,
    clear: () => Object.assign(draft, { outside_remark: '', outside_image: '' }),
  })
}

export type PhotoRemark = ReturnType<typeof usePhotoRemark>
