// What an entry of a work's history says.
import { fileName } from '@/engines/media'
import type { LoggedFile, ProgressLog, ProgressLogItem } from '@/server'

type FieldItem = Extract<ProgressLogItem, { type: 'base' }>

function fieldItem({ describe = [] }: ProgressLog, sign: string): FieldItem | undefined {
  return describe.find((item): item is FieldItem => item.type === 'base' && item.field_sign === sign)
}

/** Such as "2026-05-20 赵铁柱 上报进度 30%~50%". */
export function logTitle(log: ProgressLog): string {
  const [date, progress] = [fieldItem(log, 'reporting_time'), fieldItem(log, 'progress_rate')]
  const range = progress && `${Number(progress.oldVal)}%~${Number(progress.value)}%`
  return [date?.value, log.user_name, '上报进度', range].filter(Boolean).join(' ')
}

function listOf(verb: string, files: readonly LoggedFile[]): string {
  return files.length > 0 ? verb + files.map(fileName).join('，') : ''
}

function changeText(item: ProgressLogItem): string {
  if (item.type === 'File') return listOf('新增了', item.adds) + listOf('删除了', item.dels)
  return `由“${item.oldVal ?? ''}”修改为“${item.value ?? ''}”`
}

/** All that has changed beside progress and date, which stand in the title. */
export function logChanges({ describe = [] }: ProgressLog): string[] {
  return describe
    .filter((item) => item.type === 'File' || !item.isHide)
    .map((item, index) => `${index + 1}.【${item.title}】${changeText(item)}`)
}

export const addedFiles = ({ describe = [] }: ProgressLog) =>
  describe.flatMap((item) => (item.type === 'File' ? item.adds : []))
