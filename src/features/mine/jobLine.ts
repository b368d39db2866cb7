import { mainJobOf } from '@/engines/people'
import type { UserInfoRecord } from '@/server'

const EM_SPACE = '\u2003'

export function jobLine({ depart, job }: Pick<UserInfoRecord, 'depart' | 'job'>): string {
  return [depart?.depart_name, mainJobOf(job)].filter(Boolean).join(EM_SPACE)
}
