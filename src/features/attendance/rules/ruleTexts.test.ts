import { expect, test } from 'vitest'
import type { OwnGroup, TodayShift } from '@/server'
import { latenessText, repairText } from './ruleTexts'

test.each([
  [10, 90, '迟到10分钟及以上视为严重迟到 迟到1小时30分钟及以上视为旷工'],
  [60, 120, '迟到60分钟及以上视为严重迟到 迟到2小时0分钟及以上视为旷工'],
  [0, 30, '迟到30分钟及以上视为旷工'],
  [10, 0, '迟到10分钟及以上视为严重迟到'],
  [0, 0, ''],
])('the thresholds %s and %s read "%s"', (serious_late_time, absent_time, text) => {
  expect(latenessText({ serious_late_time, absent_time } as TodayShift)).toBe(text)
})

test.each([
  ['1,1,1', '：缺卡 迟到 早退'],
  ['0,1,1', '： 迟到 早退'],
  ['0,0,0', '：'],
])('the flags %s are listed as "%s"', (supply_types, text) => {
  const rule = { supply_types, max_times: 3 } as NonNullable<OwnGroup['repair']>
  expect(repairText(rule)).toBe(`补卡起算日期为1号的每个月最多补卡3次，补卡时间不限制；补卡类型${text}`)
})
