import { isObject } from '@/lib'
import { mineApi, type SystemTexts } from '@/server'
import { storage } from '@/shell'

declare module '@/shell' {
  interface StorageTable {
    sys_data: SystemTexts
  }
}

/** The service's legal and help texts: the stored ones, unless there are none or `forceUpdate` is set. */
export async function loadSystemTexts(forceUpdate = false): Promise<SystemTexts> {
  const stored = forceUpdate ? undefined : storage.get('sys_data')
  if (stored && isObject(stored)) return stored
  const { data } = await mineApi.api_index_system()
  storage.set('sys_data', data)
  return data
}
