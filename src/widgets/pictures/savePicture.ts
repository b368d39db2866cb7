import { device } from '@/device'
import { showToast } from '@/shell'

/** Into the album. The user may refuse that, which needs no word. */
export function savePicture(url: string): Promise<void> {
  return device.savePicture(url).then(
    () => showToast('保存成功', { duration: 2000 }),
    () => undefined,
  )
}
