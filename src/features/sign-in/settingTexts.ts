import { settings, storage } from '@/shell'

export function sizeText(kilobytes: number): string {
  return kilobytes > 1024 ? `${(kilobytes / 1024).toFixed(2)}MB` : `${kilobytes}KB`
}

/** The server wraps its number in a paragraph. */
export function servicePhone(): string {
  const told = storage.get('sys_data')?.system_service_phone
  return told?.replace(/<[^>]*>/g, '').trim() || (settings().servicePhone ?? '')
}
