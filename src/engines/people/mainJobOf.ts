import type { Flag } from '@/server'

/** The job that is marked as the main one, else the first. */
export function mainJobOf(jobs?: readonly { job_name: string; main_job?: Flag }[]): string | undefined {
  return (jobs?.find(({ main_job }) => main_job) ?? jobs?.[0])?.job_name
}
