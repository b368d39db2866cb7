// Companies, who belongs to them, and who wants to.
import { oneOf, ownMembership, type Area } from '../../call.ts'
import { addressBook } from './addressBook.ts'
import { companyAnswers } from './companies.ts'
import { joinRequestAnswers } from './joinRequests.ts'
import { registrationAnswers } from './registration.ts'
import { seedCompanies } from './seed.ts'

export const companies = {
  world: () => ({
    companies: [],
    departments: [],
    memberships: [],
    joinRequests: [],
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
    },

    other: {
      ...companyAnswers,
      ...joinRequestAnswers,
      ...registrationAnswers,

      'POST /api/depart/sync'(call) {
        oneOf(call, 'action', ['pull'])
        const { companyId } = ownMembership(call, 'company_id')
        const departments = call.world.departments.filter((held) => held.companyId === companyId)
        return { data: departments.map(({ id }) => ({ id, did: `ding-${id}` })) }
      },
    },
  },
} satisfies Area
