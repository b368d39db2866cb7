import type { UserInfoRecord } from '@/server'

const EM_SPACE = '\u2003'

/** The department and the main job. */
export function jobLine({ depart, job }: Pick<UserInfoRecord, 'depart' | 'job'>): string {
  const mainJob = job?.find(({ main_job }) => main_job) ?? job?.[0]
  return [depart?.depart_name, mainJob?.job_name].filter(Boolean).join(EM_SPACE)
}
