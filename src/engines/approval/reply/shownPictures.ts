import { fileAddress } from '@/engines/forms'
import type { StoredFile } from '@/server'

export function shownPictures(files?: readonly StoredFile[] | null): StoredFile[] {
  return (files ?? []).map(({ id, url }) => ({ id, url: fileAddress(url) }))
}
