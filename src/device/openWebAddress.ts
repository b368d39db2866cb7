import { isWebAddress } from '@/lib'
import { showToast } from '@/shell'
import { device } from './host'

function checked(address: string): string {
  if (isWebAddress(address)) return address
  showToast('无法打开该地址')
  return ''
}

/** Opens http(s) addresses only, outside the app. Pass an address that is not there yet as a promise, within the tap. */
export async function openWebAddress(address: string | Promise<string>): Promise<void> {
  if (typeof address !== 'string') await device.openWebPage(address.then(checked))
  else if (checked(address)) await device.openUrl(address)
}
