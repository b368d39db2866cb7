import type { ApplicationEntry } from '@/server/records'
import { oneOf, Refusal, signedInUser, text, type Area } from '../call.ts'
import { hasRight, type Application, type User, type World } from '../world.ts'

function entryFor(world: World, user: User, application: Application): ApplicationEntry {
  const { companyId, isRestricted, form, ...entry } = application
  return { ...entry, author_status: hasRight(world, user.id, application) }
}

export const applicationsArea: Area = {
  'POST /api/companyApplication/companyApp'(call) {
    const [{ world }, user] = [call, signedInUser(call)]
    oneOf(call, 'uid', [user.id])
    const companyId = oneOf(call, 'company_id', [user.currentCompanyId])
    const app_common = world.commonApplications
      .filter((common) => common.userId === user.id && common.companyId === companyId)
      .map(({ id, ca_id }) => {
        const application = world.applications.find((held) => held.ca_id === ca_id)
        return application ? { ...entryFor(world, user, application), common_id: id } : null
      })
    return { data: { app_common } }
  },

  'POST /api/companyApplication/delCommon'(call) {
    const [{ world }, user, id] = [call, signedInUser(call), text(call, 'common_id')]
    const common = world.commonApplications.find((held) => held.id === id && held.userId === user.id)
    if (!common) throw new Refusal('该常用应用不存在')
    world.commonApplications = world.commonApplications.filter((held) => held !== common)
    return { msg: '已取消常用' }
  },
}
