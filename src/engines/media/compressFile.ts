import { redrawPicture } from '@/widgets'

/** Up to this many bytes a picture keeps its full quality. */
const SMALL = 200 * 1024
const SIGNATURES = [
  [0xff, 0xd8, 0xff],
  [0x89, 0x50, 0x4e, 0x47],
]

/** Looks at the first bytes, since a file's name and type may be wrong. */
async function isJpegOrPng(file: Blob): Promise<boolean> {
  const start = new Uint8Array(await file.slice(0, 4).arrayBuffer())
  return SIGNATURES.some((signature) => signature.every((byte, index) => start[index] === byte))
}

/** A smaller copy of a JPEG or PNG picture; anything else as it is. Rejects only when the file cannot be read. */
export async function compressFile(
  file: File,
  quality = 0.1,
  fit: 'whole' | 'legible' = 'whole',
): Promise<File> {
  if (!(await isJpegOrPng(file))) return file
  const copy = await redrawPicture(file, { fit, quality: file.size <= SMALL ? 1 : quality })
  return copy && copy.size < file.size ? copy : file
}
