// A batch of photos on its way into a pool: cropped one after another, stored side by side, sent together.
import { storeFile, useCrop, useUploads } from '@/engines/media'
import { delay } from '@/lib'
import { useSubmit } from '@/saving'
import { isUnshownFailure, operatePlanPoolApi } from '@/server'
import { inBackground, noteUpload, showToast } from '@/shell'
import { isSure } from '@/store'
import { isGroup, type Pool } from './usePool'

const READ_TIME = 1000

/** Shows the server's message, with a line for each part of it. */
function tell({ msg }: { msg: string }) {
  const lines = msg.split(',')
  const icon = lines.length === 1 ? 'success' : undefined
  showToast(lines.join('\r\n'), { icon, duration: 3000 })
  return delay(READ_TIME)
}

export function usePoolPhotos({ filter, fetchNewest, list }: Pool, ca_id: string) {
  let stored: string[] = []
  /** These functions end the uploads only when the batch is sent: a reload before that would lose stored photos, too. */
  const noteSent: (() => void)[] = []

  const { uploadOrAsk } = useUploads(async (photo, signal) => {
    stored.push((await storeFile(photo, { folder: 'opinion', signal })).url)
    noteSent.push(noteUpload(photo.name))
  }, '正在上传中...')

  /** How many photos of the batch are in the pool. For the personal pool, the number of all its invoices. */
  async function count(): Promise<number> {
    const rows = await inBackground(fetchNewest)
    const counts = rows.map((row) => Number(isGroup(row) ? row.num : stored.includes(row.ticket_url)))
    return counts.reduce((sum, number) => sum + number, 0)
  }

  /** A photo may exist nowhere else, so the batch is sent until it has arrived or the user gives up. */
  async function sendStored(countBefore: Promise<number | undefined>, isRetry = false): Promise<void> {
    const batch = { pool_type: filter.value.pool_type, ca_id, file_url: stored }
    // The server reads one photo after the other: the batch is there once all are.
    const hasArrived = async () => (await count()) - ((await countBefore) ?? NaN) >= stored.length
    try {
      const isThere = isRetry && (await hasArrived().catch(() => false))
      const send = () => operatePlanPoolApi.postTicketPoolData(batch, { hasArrived, noErrTip: true })
      await tell(isThere ? { msg: '提交成功' } : await send())
    } catch (error) {
      if (!isUnshownFailure(error)) throw error
      const options = { title: '错误', confirmText: '重试', cancelText: '放弃' }
      if (await isSure(error.message, options)) await sendStored(countBefore, true)
    }
  }

  const { submit: send } = useSubmit(async (photos: File[]) => {
    stored = []
    const countBefore = count().catch(() => undefined)
    await uploadOrAsk(photos)
    if (stored.length === 0) return

    await sendStored(countBefore).finally(() => noteSent.splice(0).forEach((note) => note()))
    await list.refreshTop()
  })

  return useCrop((...photos) => send(photos))
}
