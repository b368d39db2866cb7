import { openWebAddress } from '@/device'
import { commonApi, type FormFile } from '@/server'
import { holdMask, settings } from '@/shell'
import { fileAddress } from './storedFiles'

export const downloadFile = ({ url }: FormFile) => openWebAddress(fileAddress(url))

async function fetchPreview(id: string): Promise<string> {
  const { url } = (await commonApi.api_imm_index({ id })).data
  const page = settings().documentPreviewUrl
  return page ? `${page}${page.includes('?') ? '&' : '?'}url=${encodeURIComponent(url)}` : url
}

/** Shows a document on the storage's preview page. */
export async function viewDocument({ id }: FormFile): Promise<void> {
  const mask = holdMask('打开中')
  await openWebAddress(fetchPreview(id).finally(() => mask.release()))
}
