import { AccessRefused, device } from '@/device'
import { showToast } from '@/shell'
import { isSure } from '@/store'

const REFUSED = '您没有开启相册权限,无法保存图片,是否前往开启权限?'

/** Into the album. */
export async function savePicture(url: string): Promise<void> {
  try {
    await device.savePicture(url)
    showToast('保存成功', { duration: 2000 })
  } catch (error) {
    if (!(error instanceof AccessRefused)) showToast('图片保存失败')
    else if (await isSure(REFUSED, { confirmText: '去开启', cancelText: '不开启' }))
      await device.openAppSettings?.()
  }
}
