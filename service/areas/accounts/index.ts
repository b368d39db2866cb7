// Who can sign in, and how.
import { DAY } from '../../../src/lib/time.ts'
import { signedInUser, type Area } from '../../call.ts'
import { DEMO_PASSWORD, DEMO_PEOPLE } from '../../people.ts'
import { accountAnswers } from './account.ts'
import { consoleAnswers } from './console.ts'
import { outsideAccountAnswers } from './outsideAccounts.ts'
import { signInAnswers } from './signIn.ts'
import { userAnswers } from './user.ts'
import { newUser } from './world.ts'

export const DEMO_CONSOLE_CODE = 'demo-console'

export const accounts = {
  world: () => ({
    users: [],
    outsideAccounts: [],
    sessions: new Map(),
    tokenLife: 30 * DAY,
    smsCodes: new Map(),
    sendSms: (phone, code) => console.log(`  SMS to ${phone}: 【Quenvoro】您的验证码是 ${code}`),
    verifiedPhones: new Map(),
    consoleCodes: new Map(),
  }),

  seed(world) {
    for (const person of Object.values(DEMO_PEOPLE)) {
      const { id, phone, username, memberships } = person
      const password = person === DEMO_PEOPLE.storekeeper ? '' : DEMO_PASSWORD
      const currentCompanyId = memberships[0]?.companyId ?? ''
      world.users.push({ ...newUser({ id, phone, username, password }), currentCompanyId })
    }
    world.systemSources.set('source_username', (call) => signedInUser(call).username)
    world.systemSources.set('source_user_id', (call) => signedInUser(call).id)
    const { id: userId, username: nickname } = DEMO_PEOPLE.foreman
    world.outsideAccounts.push({ id: '1', type: 'ding', openid: 'demo-ding', nickname, userId })
    world.consoleCodes.set(DEMO_CONSOLE_CODE, { endsAt: world.now() + DAY })
    world.consoleCodes.set('demo-expired', { endsAt: 0 })
  },

  answers: {
    other: {
      ...signInAnswers,
      ...accountAnswers,
      ...outsideAccountAnswers,
      ...consoleAnswers,
      ...userAnswers,
    },
  },
} satisfies Area
