import type { MemberRights, OrgMember } from '@/server'

/** What an administrator gives a member. */
export type Rights = Omit<MemberRights, 'user_id'>

const idsOf = (held: { id: string }[] = []) => held.map(({ id }) => id)
export const rightsOf = ({ role, job }: OrgMember): Rights => ({ role_ids: idsOf(role), job_ids: idsOf(job) })
