import { isOn } from '@/lib'
import type { WorkerAttendance, WorkerAttendanceForm } from '@/server'
import { settings } from '@/shell'

export type ClockConfig = Omit<WorkerAttendanceForm, 'project_sn' | 'project_name' | 'address_title'> & {
  title: string
  /** The address of the QR code's picture. Empty until there is a code. */
  wx_code: string
}

export function readConfig(stored: WorkerAttendance): ClockConfig {
  const { normal_hour, offset, longitude, latitude, address, title, enable_gps } = stored
  const known = {
    normal_hour: String(normal_hour || 8),
    offset: offset || 50,
    wx_code: stored.wx_code ?? '',
  }
  if (!isOn(enable_gps))
    return { ...known, enable_gps: 0, longitude: '', latitude: '', address: '', title: '' }
  const point = longitude && latitude ? { longitude, latitude } : settings().defaultPlace
  return {
    ...known,
    enable_gps: 1,
    longitude: point?.longitude ?? '',
    latitude: point?.latitude ?? '',
    address: address || '深圳',
    title: title || address || '深圳',
  }
}
