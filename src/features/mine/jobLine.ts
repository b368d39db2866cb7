import { mainJobOf } from '@/engines/people'
import type { UserInfoRecord } from '@/server'

const EM_SPACE = '\u2003'

/** The department and the main job. */
export function jobLine({ depart, job }: Pick<UserInfoRecord, 'depart' | 'job'>): string {
  return [depart?.depart_name, mainJobOf(job)].filter(Boolean).join(EM_SPACE)
}
