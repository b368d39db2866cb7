import type { ApplicationCatalog, ApplicationEntry } from '@/server/types'
import { oneOf, Refusal, signedInUser, text, texts, type Answers, type Call } from '../../call.ts'
import { nextId } from '../../world.ts'
import { GROUPS } from './seed.ts'
import { hasRight, type Application } from './world.ts'

/** In the caller's own order. */
function ownCommons(call: Call) {
  const { id, currentCompanyId } = signedInUser(call)
  return call.world.commonApplications.filter(
    ({ userId, companyId }) => userId === id && companyId === currentCompanyId,
  )
}

function entryFor(call: Call, application: Application): ApplicationEntry {
  const { companyId, isRestricted, form, ...entry } = application
  const common_id = ownCommons(call).find(({ ca_id }) => ca_id === entry.ca_id)?.id
  const author_status = hasRight(call.world, signedInUser(call).id, application)
  return { custom_url: '', ...entry, common_id, author_status }
}

function companyApplications(call: Call): Application[] {
  const user = signedInUser(call)
  oneOf(call, 'uid', [user.id])
  // They may have been taken out of the company, or switched it elsewhere.
  const companyId = text(call, 'company_id')
  if (companyId !== user.currentCompanyId) throw new Refusal('您当前不在该企业')
  return call.world.applications.filter((held) => held.companyId === companyId)
}

export const applicationAnswers: Answers = {
  'POST /api/companyApplication/companyApp'(call) {
    const app = companyApplications(call).map((application) => entryFor(call, application))
    const app_common = ownCommons(call).map(({ ca_id }) => app.find((entry) => entry.ca_id === ca_id) ?? null)
    const all = call.fields.common ? {} : { app, app_group: GROUPS }
    return { data: { ...all, app_common } satisfies Partial<ApplicationCatalog> }
  },

  'POST /api/companyApplication/addCommon'(call) {
    const application = companyApplications(call).find(({ app_id }) => app_id === text(call, 'app_id'))
    if (!application) throw new Refusal('应用不存在')
    const { ca_id, companyId } = application
    if (ownCommons(call).some((common) => common.ca_id === ca_id)) throw new Refusal('该应用已是常用应用')
    const id = nextId(call.world)
    call.world.commonApplications.push({ id, userId: signedInUser(call).id, companyId, ca_id })
    return { data: [id], msg: '已设为常用' }
  },

  'POST /api/companyApplication/delCommon'(call) {
    const common = ownCommons(call).find(({ id }) => id === text(call, 'common_id'))
    if (!common) throw new Refusal('该常用应用不存在')
    call.world.commonApplications = call.world.commonApplications.filter((held) => held !== common)
    return { msg: '已取消常用' }
  },

  'POST /api/companyApplication/sortCommon'(call) {
    const { world } = call
    const ids = texts(call, 'common_id')
    const sorted = [...new Set(ids)].flatMap(
      (wanted) => ownCommons(call).find(({ id }) => id === wanted) ?? [],
    )
    if (sorted.length < ids.length) throw new Refusal('该常用应用不存在')
    world.commonApplications = [
      ...sorted,
      ...world.commonApplications.filter((held) => !sorted.includes(held)),
    ]
    return { msg: '排序成功' }
  },
}
