import { openWebAddress, systemInfo } from '@/device'
import { commonApi, type FormFile } from '@/server'
import { holdMask, settings } from '@/shell'
import { isSure } from '@/store'
import { fileAddress } from './storedFiles'

export const downloadFile = ({ url }: FormFile) => openWebAddress(fileAddress(url))

/** Shows a document on the storage's preview page. */
export async function viewDocument({ id }: FormFile): Promise<void> {
  const mask = holdMask('打开中')
  const { data } = await commonApi.api_imm_index({ id }).finally(() => mask.release())
  // A browser opens no tab seconds after the tap, and does not tell.
  const isLate = 'userActivation' in navigator && !navigator.userActivation.isActive
  if (isLate && !systemInfo.isWrapper && !(await isSure('文件已准备好，是否打开？'))) return
  const page = settings().documentPreviewUrl
  await openWebAddress(
    page ? `${page}${page.includes('?') ? '&' : '?'}url=${encodeURIComponent(data.url)}` : data.url,
  )
}
