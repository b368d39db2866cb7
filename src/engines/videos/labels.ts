import type { VideoRecord } from '@/server'

/** For whom a video is. */
export function labelsOf({ data_label = [] }: VideoRecord): string[] {
  return Array.isArray(data_label) ? data_label : data_label.split(',').filter(Boolean)
}
