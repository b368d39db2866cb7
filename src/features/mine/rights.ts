import type { MemberRights, OrgMember } from '@/server'

const idsOf = (held: { id: string }[] = []) => held.map(({ id }) => id)

export const rightsOf = ({ role, job }: OrgMember): Omit<MemberRights, 'user_id'> => ({
  role_ids: idsOf(role),
  job_ids: idsOf(job),
})
