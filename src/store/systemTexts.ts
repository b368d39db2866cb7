import { device } from '@/device'
import { isObject } from '@/lib'
import { mineApi, type SystemTexts } from '@/server'
import { settings, storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    sys_data: SystemTexts
  }
}

/** The service's legal and help texts: the stored ones, unless there are none or `forceUpdate` is set. */
export async function loadSystemTexts(forceUpdate = false): Promise<SystemTexts> {
  const stored = forceUpdate ? undefined : storage.get('sys_data')
  if (isObject(stored)) return stored
  const { data } = await mineApi.api_index_system()
  storage.set('sys_data', data)
  return data
}

/** The service's hotline, which the server wraps in a paragraph. */
export function servicePhone(): string {
  const told = storage.get('sys_data')?.system_service_phone
  return told?.replace(/<[^>]*>/g, '').trim() || (settings().servicePhone ?? '')
}

export const callService = () => device.openUrl(`tel:${servicePhone().replace(/[^\d+]/g, '')}`)
