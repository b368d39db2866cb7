import { isWebAddress } from '@/lib'
import { showToast } from '@/shell'
import { device } from './host'

/** Opens an http(s) address outside the app, and no other kind. */
export async function openWebAddress(address: string): Promise<void> {
  if (isWebAddress(address)) await device.openUrl(address)
  else showToast('无法打开该地址')
}
