// What a report changes, as its entry in the history will tell it.
import { extensionOf } from '@/engines/media'
import type { FormField, LoggedFile, ProgressLogItem, ReportFile, StoredFile, SubItem } from '@/server'
import { titleOf, valueOf, type WorkValues } from './workForm'

/** These fields stand in the entry's title, so they are logged even without a change. */
const IN_TITLE = ['progress_rate', 'reporting_time']

/** Takes the title and the extension from the name of the file that the user has chosen. */
export function reportFile(stored: StoredFile, { name, type }: Pick<File, 'name' | 'type'>): ReportFile {
  const extension = extensionOf(name)
  return {
    ...stored,
    type: type.startsWith('video/') ? 'video' : 'pic',
    title: name.slice(0, name.length - extension.length),
    logType: extension.slice(1),
  }
}

function missingIn(others: readonly ReportFile[], files: readonly ReportFile[]): LoggedFile[] {
  return files
    .filter(({ id }) => !others.some((other) => other.id === id))
    .map(({ id, title, logType }) => ({ id, title, type: logType }))
}

export function reportChanges(
  info: SubItem,
  fields: readonly FormField[],
  images: readonly ReportFile[],
): ProgressLogItem[] {
  const changes = fields
    .filter(({ element }) => element !== 'slot')
    .map((field) => ({
      type: 'base' as const,
      field_sign: field.field_sign,
      title: titleOf(field),
      oldVal: info[field.field_sign as keyof WorkValues],
      value: valueOf(field),
      isHide: IN_TITLE.includes(field.field_sign),
    }))
    .filter(({ isHide, oldVal, value }) => isHide || String(oldVal ?? '') !== value)
  const loaded = info.images ?? []
  const [adds, dels] = [missingIn(loaded, images), missingIn(images, loaded)]
  if (adds.length + dels.length === 0) return changes
  return [...changes, { type: 'File', field_sign: 'images', title: '上传图片', adds, dels }]
}

export function saysNothing(changes: readonly ProgressLogItem[]): boolean {
  return changes.every((item) => item.type === 'base' && String(item.oldVal ?? '') === item.value)
}
