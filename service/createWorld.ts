import { DEMO_CONSOLE_CODE } from './areas/accounts/index.ts'
import { isAdministrator, jobsOf } from './areas/companies/world.ts'
import { DEMO_CONSOLE_FIELD } from './areas/files/index.ts'
import { AREAS } from './areas/index.ts'
import { outsiderLinks } from './areas/outsiders/seed.ts'
import type { Area } from './call.ts'
import { DEMO_PASSWORD, DEMO_PEOPLE } from './people.ts'
import type { World } from './world.ts'

/** Of `A | B`, `A & B`. */
type AllOf<Part> = (Part extends unknown ? (part: Part) => void : never) extends (all: infer All) => void
  ? All
  : never
type Parts = AllOf<ReturnType<Extract<(typeof AREAS)[number], { world: () => unknown }>['world']>>

/** A world of its own, with the demonstration in it. */
export function createWorld(): World {
  const parts = Object.assign({}, ...(AREAS as readonly Area[]).map((area) => area.world?.())) as Parts
  // What an area has declared, and does not bring, is a type error here.
  const world: World = { lastId: 1000, now: () => Date.now(), ...parts }
  for (const { seed } of AREAS as readonly Area[]) seed?.(world)
  return world
}

/** What a developer needs to sign in. */
export function describeAccounts(world: World): string {
  const { companies, users } = world
  const people = Object.values(DEMO_PEOPLE).map(({ id, phone, username, memberships }) => {
    const places = memberships.map((membership) => {
      const company = companies.find((held) => held.id === membership.companyId)?.name ?? ''
      const job = jobsOf(membership)[0]?.job_name ?? ''
      return `${company} ${job}${isAdministrator(membership) ? ' (administrator)' : ''}`
    })
    const isBySms = users.some((user) => user.id === id && !user.password)
    return `    ${phone}  ${username}  ${places.join(', ') || 'no company'}${isBySms ? ', SMS code only' : ''}`
  })
  return [
    '',
    `  Demonstration accounts (password ${DEMO_PASSWORD}; SMS codes are printed here):`,
    ...people,
    `  PC console codes to scan: /service/console/${DEMO_CONSOLE_CODE} (works once), /service/console/demo-expired`,
    `  Upload for the PC console: /#/pages/custom/throughPCfile?${new URLSearchParams(DEMO_CONSOLE_FIELD).toString()}`,
    '  Pages for people without an account:',
    ...Object.entries(outsiderLinks(world)).map(([name, link]) => `    ${name}: ${link}`),
    '',
  ].join('\n')
}
