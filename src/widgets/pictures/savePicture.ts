import { AccessRefused, device, NotFetched } from '@/device'
import { holdMask, showToast } from '@/shell'
import { isSure } from '@/store'

const REFUSED = '您没有开启相册权限，无法保存图片，是否前往开启权限？'

export async function savePicture(url: string, savedText = '保存成功'): Promise<void> {
  const mask = holdMask('下载中')
  try {
    await device.savePicture(url).finally(() => mask.release())
    showToast(savedText, { duration: 2000 })
  } catch (error) {
    if (!(error instanceof AccessRefused))
      showToast(error instanceof NotFetched ? '下载错误' : '图片保存失败')
    else if (await isSure(REFUSED, { confirmText: '去开启', cancelText: '不开启' }))
      await device.openAppSettings?.()
  }
}
