import { isMissing, type TimelineEntry } from '../rules/timeline'

export interface EntryTag {
  text: string
  look: 'waiting' | 'missed' | 'outside' | 'link'
  /** What a tap does. */
  act?: 'openRepair' | 'abnormalFun'
}

const REPAIR: EntryTag = { text: '处理异常', look: 'link', act: 'abnormalFun' }

/** What stands behind a punch. A punch that comes from an approved card has no faults. */
export function tagsOf(entry: TimelineEntry, absentText = '旷工'): EntryTag[] {
  if (isMissing(entry)) return [{ text: '缺卡', look: 'missed' }, REPAIR]
  const { from_type, is_late, is_early, is_repair, type } = entry
  const lateness = ['', '迟到', '严重迟到'][is_late ?? 0] ?? absentText
  const fault = is_repair !== 0 ? '' : from_type === 'start' ? lateness : is_early === 1 ? '早退' : ''
  const tags: (EntryTag | false)[] = [
    fault !== '' && { text: fault, look: 'waiting' },
    is_repair === 1 && { text: '已补卡', look: 'link', act: 'openRepair' },
    type === 2 && { text: '外勤', look: 'outside' },
    fault !== '' && REPAIR,
  ]
  return tags.filter((tag) => tag !== false)
}
