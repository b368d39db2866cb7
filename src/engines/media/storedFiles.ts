import { isObject, isWebAddress } from '@/lib'
import { commonApi, type FormFile, type StoredFile } from '@/server'
import { bucketUrl, joinUrl } from './objectKey'

/** The files that a value holds: a cell of a row has one, a field a list of them. The server may write an id as a number. */
export function filesOf(value: unknown): FormFile[] {
  const files = [value].flat().filter(isObject)
  return files.map((file) =>
    typeof file.id === 'number' ? { ...file, id: String(file.id) } : file,
  ) as unknown as FormFile[]
}

/** Where a file lies. An address with any scheme but http(s) gives the empty text. */
export function fileAddress(url = ''): string {
  // Files of earlier versions lack the "/" after the bucket's host.
  if (isWebAddress(url)) return url.replace(/^([^/]*\/\/[^/]*\.com)flow\//, '$1/flow/')
  return url === '' || /^\s*[a-z][\w+.-]*:/i.test(url) ? '' : joinUrl(bucketUrl(), url)
}

/** Pictures with their whole addresses, for a `KwPic`. */
export function shownPictures(files?: readonly StoredFile[] | ''): StoredFile[] {
  return (files || []).map(({ id, url }) => ({ id, url: fileAddress(url) }))
}

export function fileName({ title, type }: Omit<FormFile, 'url'>): string {
  return typeof title === 'string' && title.endsWith(`.${type}`) ? title : `${title || 'unknown'}.${type}`
}

/** Deletes files that nothing needs any more, beside the user's work. One that stays after a failure does no harm. */
export function dropFiles(files: readonly Pick<StoredFile, 'id'>[]): void {
  const id = files.map((file) => file.id).join()
  if (id) commonApi.api_file_del({ id }, { loading: false, noErrTip: true }).catch(() => undefined)
}
