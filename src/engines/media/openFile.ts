import { openWebAddress } from '@/device'
import { commonApi, type FormFile } from '@/server'
import { holdMask, settings } from '@/shell'
import { useSessionStore } from '@/store'
import { fileAddress } from './storedFiles'

export const downloadFile = ({ url }: FormFile) => openWebAddress(fileAddress(url))

async function fetchPreview(id: string): Promise<string> {
  const { url } = (await commonApi.api_imm_index({ id })).data
  const page = settings().documentPreviewUrl
  return page ? `${page}${page.includes('?') ? '&' : '?'}url=${encodeURIComponent(url)}` : url
}

/** Shows a document on the storage's preview page. The server names it only to who is signed in; others get the file itself. */
export async function viewDocument(file: FormFile): Promise<void> {
  if (!useSessionStore().token) return downloadFile(file)
  const mask = holdMask('打开中')
  await openWebAddress(fetchPreview(file.id).finally(() => mask.release()))
}
