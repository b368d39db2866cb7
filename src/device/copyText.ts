import { showToast } from '@/shell'
import { device } from './host'

/** Copies a text, and says so. */
export async function copyText(text: string): Promise<void> {
  await device.copyText(text)
  showToast('复制成功', { icon: 'success' })
}
