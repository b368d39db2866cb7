import { isWebAddress } from '@/lib'
import { showToast } from '@/shell'
import { device } from './host'

function checked(address: string): string {
  if (isWebAddress(address)) return address
  showToast('无法打开该地址')
  return ''
}

/** Opens an http(s) address outside the app, and no other kind. One that is still to come is given within the tap. */
export async function openWebAddress(address: string | Promise<string>): Promise<void> {
  if (typeof address !== 'string') await device.openWebPage(address.then(checked))
  else if (checked(address)) await device.openUrl(address)
}
