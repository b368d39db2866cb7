// Companies, who belongs to them, and who wants to.
import { oneOf, ownMembership, type Area, type Call } from '../../call.ts'
import { PROJECT_ROLES, ROLES } from '../../people.ts'
import { addressBook } from './addressBook.ts'
import { companyAnswers } from './companies.ts'
import { invitationAnswers } from './invitations.ts'
import { joinRequestAnswers } from './joinRequests.ts'
import { organisationAnswers } from './organisation.ts'
import { registrationAnswers } from './registration.ts'
import { seedCompanies } from './seed.ts'
import { departmentsOf } from './world.ts'

function rolesIn(call: Call, table: Record<string, string>) {
  ownMembership(call, 'company_id')
  return Object.entries(table).map(([role_name, id]) => ({ id, role_name }))
}

export const companies = {
  world: () => ({
    companies: [],
    departments: [],
    memberships: [],
    joinRequests: [],
    invitations: new Map(),
    appeals: [],
    picksNextCompany: true,
  }),

  seed(world) {
    seedCompanies(world)
    world.bringbacks.set('user', (call, companyId) => addressBook(call.world, companyId))
    world.bringbacks.set('depart', (call, companyId) => addressBook(call.world, companyId, false))
  },

  answers: {
    api: {
      'POST /api/memCompany/getMem': (call) => ({
        data: addressBook(call.world, ownMembership(call, 'company_id').companyId),
      }),

      'GET /api/projectRole/getRole': (call) => ({ data: rolesIn(call, PROJECT_ROLES) }),
      'POST /api/companyRole/getRole': (call) => ({ data: rolesIn(call, ROLES) }),
    },

    other: {
      ...companyAnswers,
      ...joinRequestAnswers,
      ...registrationAnswers,
      ...organisationAnswers,
      ...invitationAnswers,

      'POST /api/depart/sync'(call) {
        oneOf(call, 'action', ['pull'])
        const { companyId } = ownMembership(call, 'company_id')
        return { data: departmentsOf(call.world, companyId).map(({ id }) => ({ id, did: `ding-${id}` })) }
      },
    },
  },
} satisfies Area
