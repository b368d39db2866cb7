import type { StoredFile } from '@/server'

export interface GridEntry extends StoredFile {
  /** "video" for a video; anything else is a picture. */
  type?: string
}

/** The storage's still of a video's first second. */
export const posterOf = (url: string) => `${url}?x-oss-process=video/snapshot,t_1000,f_jpg,w_0,h_0,m_fast`

/** The storage's small copy of a picture. Nine whole photos would cost megabytes to fetch and 430 MB to show. */
export function thumbnailOf(url: string): string {
  return /^https?:[^?]*$/.test(url) ? `${url}?x-oss-process=image/resize,m_mfit,w_240,h_240` : url
}
