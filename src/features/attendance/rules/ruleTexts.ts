import type { OwnGroup, TodayShift } from '@/server'

const HOUR = 60

function durationText(minutes: number): string {
  return minutes <= HOUR ? `${minutes}分钟` : `${Math.floor(minutes / HOUR)}小时${minutes % HOUR}分钟`
}

/** A threshold of 0 is off, and goes unsaid. */
export function latenessText({ serious_late_time, absent_time }: TodayShift): string {
  const lines = [
    [serious_late_time, '严重迟到'],
    [absent_time, '旷工'],
  ] as const
  return lines
    .filter(([minutes]) => minutes > 0)
    .map(([minutes, name]) => `迟到${durationText(minutes)}及以上视为${name}`)
    .join(' ')
}

export function repairText({ max_times, supply_types }: NonNullable<OwnGroup['repair']>): string {
  const names = ['缺卡', ' 迟到', ' 早退']
  const flags = supply_types.split(',')
  const types = names.filter((_, index) => flags[index] === '1').join('')
  return `补卡起算日期为1号的每个月最多补卡${max_times}次，补卡时间不限制；补卡类型：${types}`
}
