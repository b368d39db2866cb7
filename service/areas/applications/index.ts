// The workbench's applications, and who may use them.
import type { Area } from '../../call.ts'
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { nextId } from '../../world.ts'
import { applicationAnswers } from './applications.ts'
import { askForApplication, rightRequestAnswers } from './rightRequests.ts'
import { seedApplications } from './seed.ts'

export const applications = {
  world: () => ({ applications: [], commonApplications: [], rightRequests: [] }),

  seed(world) {
    seedApplications(world)

    const restricted = world.applications.find((held) => held.companyId === QINGLING && held.isRestricted)
    const by = ({ id: userId }: { id: string }) => ({
      id: nextId(world),
      userId,
      companyId: QINGLING,
      ca_id: restricted?.ca_id ?? '',
    })
    const { projectHead, ganger, storekeeper } = DEMO_PEOPLE
    world.rightRequests.push(
      { ...by(projectHead), reason: '项目部需要登记分包合同', status: 100 },
      { ...by(ganger), reason: '想看看班组的合同', status: 200 },
    )
    askForApplication(world, { ...by(storekeeper), reason: '材料采购合同由我经办', status: 0 })
  },

  answers: { api: { ...applicationAnswers, ...rightRequestAnswers } },
} satisfies Area
