import { timeFormatFn } from '@/lib'
import { settings } from '@/shell'

let lastTime = 0

/** "flow/11/202401/" */
export function keyFolder(folder: string): string {
  const { y, m } = timeFormatFn(Date.now())
  return `flow/${folder}/${y}${m}/`
}

/** A key that no other upload of this app has. It ends with `ending`, a file's name or extension. */
export function objectKey(folder: string, ending: string): string {
  lastTime = Math.max(Date.now(), lastTime + 1)
  const random = Math.floor(Math.random() * 99) + 1
  // With one of these characters, or a blank at its end, the address would name another object.
  return `${keyFolder(folder)}${lastTime}${random}${ending.replace(/[#?%/\\\p{Cc}]| $/gu, '_')}`
}

export function joinUrl(address: string, key: string): string {
  return `${address.replace(/\/+$/, '')}/${key.replace(/^\/+/, '')}`
}

export function bucketUrl(): string {
  return new URL(settings().ossConfig.uploadImageUrl, location.href).href
}
