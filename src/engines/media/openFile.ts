import { openWebAddress } from '@/device'
import { commonApi, type FormFile } from '@/server'
import { holdMask, settings } from '@/shell'
import { fileAddress } from './storedFiles'

export const downloadFile = ({ url }: FormFile) => openWebAddress(fileAddress(url))

/** Shows a document on the storage's preview page. */
export async function viewDocument({ id }: FormFile): Promise<void> {
  const mask = holdMask('打开中')
  const { data } = await commonApi.api_imm_index({ id }).finally(() => mask.release())
  const page = settings().documentPreviewUrl
  await openWebAddress(
    page ? `${page}${page.includes('?') ? '&' : '?'}url=${encodeURIComponent(data.url)}` : data.url,
  )
}
