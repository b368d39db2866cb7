// A batch of photos on its way into a pool: cropped one after another, stored side by side, sent together.
import { storeFile, useCrop, useUploads } from '@/engines/media'
import { delay } from '@/lib'
import { operatePlanPoolApi, type PoolType } from '@/server'
import { noteUpload, showToast } from '@/shell'
import { useSubmit } from '@/widgets'

const READ_TIME = 1000

export function usePoolPhotos(pool: { pool_type: PoolType; ca_id: string }, reload: () => unknown) {
  let stored: string[] = []
  /** Until they are sent, the stored ones would be lost as well. */
  let noteSent: (() => void)[] = []

  const { uploadOrAsk } = useUploads(async (photo, signal) => {
    stored.push((await storeFile(photo, { folder: 'opinion', signal })).url)
    noteSent.push(noteUpload(photo.name))
  }, '正在上传中...')

  const { submit: send } = useSubmit(async (photos: File[]) => {
    stored = []
    await uploadOrAsk(photos)
    for (const note of noteSent) note()
    noteSent = []
    if (stored.length === 0) return

    const { msg } = await operatePlanPoolApi.postTicketPoolData({ ...pool, file_url: stored })
    const lines = msg.split(',')
    showToast(lines.join('\r\n'), {
      icon: lines.length === 1 ? 'success' : undefined,
      duration: 3000,
      mask: true,
    })
    await delay(READ_TIME)
    await reload()
  })

  return useCrop((...photos) => send(photos))
}
