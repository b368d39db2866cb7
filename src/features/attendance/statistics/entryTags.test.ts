import { expect, test } from 'vitest'
import type { ListedPunch } from '@/server'
import type { MissingPunch } from '../rules/timeline'
import { tagsOf } from './entryTags'

test.each<[Partial<ListedPunch> | MissingPunch, string]>([
  [{ from_type: 'start', is_late: 0, is_repair: 0 }, ''],
  [{ from_type: 'start', is_late: 1, is_repair: 0 }, '迟到 处理异常'],
  [{ from_type: 'start', is_late: 2, is_repair: 0, type: 2 }, '严重迟到 外勤 处理异常'],
  [{ from_type: 'start', is_late: 3, is_repair: 0 }, '旷工迟到 处理异常'],
  [{ from_type: 'start', is_late: 3, is_repair: 1 }, '已补卡'],
  [{ from_type: 'start', is_late: 1 }, ''],
  [{ from_type: 'end', is_early: 1, is_repair: 0 }, '早退 处理异常'],
  [{ from_type: 'end', is_late: 1, is_early: 0, is_repair: 0 }, ''],
  [{ from_type: 'end', section_time: '18:00', isLack: true }, '缺卡 处理异常'],
])('%j has the tags "%s"', (entry, texts) => {
  const tags = tagsOf(entry as ListedPunch, '旷工迟到')
  expect(tags.map(({ text }) => text).join(' ')).toBe(texts)
})
