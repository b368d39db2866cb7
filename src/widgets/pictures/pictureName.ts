import { decode } from '@/shell'

/** What a screen reader calls a picture: its file's name, unless that was only made up by a phone or by the storage. */
export function pictureName(address: string): string {
  const path = address.split(/[?#]/, 1)[0] ?? ''
  const file = path.slice(path.lastIndexOf('/') + 1)
  const name = decode(file).replace(/^\d+|\.\w+$/g, '')
  return /\p{Script=Han}/u.test(name) ? name : '图片'
}
