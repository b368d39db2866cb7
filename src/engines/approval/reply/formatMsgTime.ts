import { DAY, HOUR, MINUTE, SECOND } from '@/lib'

/** When a reply was given. Unlike the messages' times, it rounds to the nearest and pads nothing. */
export function formatMsgTime(seconds: number | string, now: number): string {
  const date = new Date(Number(seconds) * SECOND)
  const elapsed = now - date.getTime()
  if (elapsed <= MINUTE) return '刚刚'
  if (elapsed <= HOUR) return `${Math.round(elapsed / MINUTE)}分钟前`
  if (elapsed <= DAY) return `${Math.round(elapsed / HOUR)}小时前`
  if (elapsed <= 15 * DAY) return `${Math.round(elapsed / DAY)}天前`
  const year = date.getFullYear() === new Date(now).getFullYear() ? '' : `${date.getFullYear()}-`
  return `${year}${date.getMonth() + 1}-${date.getDate()} ${date.getHours()}:${date.getMinutes()}`
}
