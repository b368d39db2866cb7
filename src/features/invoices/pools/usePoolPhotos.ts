// A batch of photos on its way into a pool: cropped one after another, stored side by side, sent together.
import { storeFile, useCrop, useUploads } from '@/engines/media'
import { delay } from '@/lib'
import { useAdding, useSubmit } from '@/saving'
import { isLost, isUnshownFailure, operatePlanPoolApi } from '@/server'
import { inBackground, noteUpload, showToast } from '@/shell'
import { isSure } from '@/store'
import { isGroup, type Pool } from './usePool'

const READ_TIME = 1000

/** Each part of the server's words gets a line. */
function tell({ msg }: { msg: string }) {
  const lines = msg.split(',')
  const icon = lines.length === 1 ? 'success' : undefined
  showToast(lines.join('\r\n'), { icon, duration: 3000, mask: true })
  return delay(READ_TIME)
}

export function usePoolPhotos({ filter, fetchNewest, list }: Pool, ca_id: string) {
  const { add } = useAdding()
  let stored: string[] = []
  let countBefore: number | undefined
  /** Until they are sent, the stored ones would be lost as well. */
  const noteSent: (() => void)[] = []

  const { uploadOrAsk } = useUploads(async (photo, signal) => {
    stored.push((await storeFile(photo, { folder: 'opinion', signal })).url)
    noteSent.push(noteUpload(photo.name))
  }, '正在上传中...')

  /** The server reads one photo after the other: the batch is there once all are. Of one's own, only the numbers show. */
  async function fetchAlike() {
    const rows = await inBackground(fetchNewest)
    const counts = rows.map((row) => Number(isGroup(row) ? row.num : stored.includes(row.ticket_url)))
    const count = counts.reduce((sum, number) => sum + number, 0)
    countBefore ??= count
    // Some may have left the pool meanwhile.
    return [{ id: String(Math.max(0, Math.floor((count - countBefore) / stored.length))) }]
  }

  /** What has been photographed may be nowhere else, so it is sent again until the user gives it up. */
  async function sendStored(): Promise<void> {
    const batch = { pool_type: filter.value.pool_type, ca_id, file_url: stored }
    try {
      const answer = await add(batch, { fetchAlike }, (sent, arrival) =>
        operatePlanPoolApi.postTicketPoolData(sent, { ...arrival, noErrTip: true }),
      )
      if (answer && 'msg' in answer) await tell(answer)
    } catch (error) {
      // The question whether they are there already may be lost as well.
      if (!isLost(error) && !isUnshownFailure(error)) throw error
      const buttons = isLost(error) ? { confirmText: '重试', cancelText: '放弃' } : { showCancel: false }
      if ((await isSure(error.message, { title: '错误', ...buttons })) && isLost(error)) await sendStored()
    }
  }

  const { submit: send } = useSubmit(async (photos: File[]) => {
    stored = []
    countBefore = undefined
    await uploadOrAsk(photos)
    if (stored.length === 0) return

    await sendStored().finally(() => noteSent.splice(0).forEach((note) => note()))
    await list.restart()
  })

  return useCrop((...photos) => send(photos))
}
