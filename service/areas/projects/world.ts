import type { ProjectAuthority } from '@/server/types'
import { Refusal, signedInUser, text, type Call } from '../../call.ts'

export interface Project {
  companyId: string
  sn: string
  title: string
  client: string
  /** The kind of building. */
  type: string
  /** Who runs it. */
  owner: string
  /** In m². */
  area: string
  /** The days that the contract names, as YYYY-MM-DD. */
  start: string
  end: string
  finishedOn?: string
  /** A sample, which the company may close. */
  isExample?: true
}

declare module '../../world.ts' {
  interface World {
    projects: Project[]
    projectAuthorities: (ProjectAuthority & { companyId: string })[]
  }
}

/** The project of the caller's company that `project_sn` names. */
export function projectOf(call: Call): Project {
  const { currentCompanyId } = signedInUser(call)
  const sn = text(call, 'project_sn')
  const project = call.world.projects.find((held) => held.sn === sn && held.companyId === currentCompanyId)
  if (!project) throw new Refusal('项目不存在')
  return project
}
