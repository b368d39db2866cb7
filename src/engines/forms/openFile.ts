import { device } from '@/device'
import { isWebAddress } from '@/lib'
import { commonApi, type FormFile } from '@/server'
import { holdMask, settings, showToast } from '@/shell'
import { fileAddress } from './model/files'

/** Opens an http(s) address outside the app, and no other kind. */
export async function openWebAddress(address: string): Promise<void> {
  if (isWebAddress(address)) await device.openUrl(address)
  else showToast('无法打开该地址')
}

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
