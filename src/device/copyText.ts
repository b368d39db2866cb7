import { showToast } from '@/shell'
import { device } from './host'

export async function copyText(text: string): Promise<void> {
  await device.copyText(text)
  showToast('复制成功', { icon: 'success' })
}
