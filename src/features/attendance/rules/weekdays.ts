import type { Weekday } from '@/server/types'

export const WEEKDAYS = {
  monday: '一',
  tuesday: '二',
  wednesday: '三',
  thursday: '四',
  friday: '五',
  saturday: '六',
  sunday: '日',
} satisfies Record<Weekday, string>

export const DAYS = Object.keys(WEEKDAYS) as Weekday[]

export const everyDay = <Value>(valueOf: (day: Weekday) => Value) =>
  Object.fromEntries(DAYS.map((day) => [day, valueOf(day)])) as Record<Weekday, Value>
