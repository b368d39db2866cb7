import { device, type FileChoice } from '@/device'
import { showToast } from '@/shell'

/** At most `count` pictures; none when the user cancels. Without a source the device offers both. */
export async function choosePictures(source: FileChoice['source'], count: number): Promise<File[]> {
  const files = await device.chooseFiles({ kind: 'picture', source, count })
  if (files.length > count) showToast(`本次最多选择${count}张图片`)
  return files.slice(0, count)
}
