import type { Profile, UserInfoAnswer } from '@/server/types'
import { oneOf, Refusal, signedInUser, text, type Area, type Call } from '../call.ts'
import { companyRecord, currentCompany, userRecord } from '../accountViews.ts'
import { findMembership, type User, type World } from '../world.ts'

function userInfo(world: World, user: User): UserInfoAnswer {
  const company = currentCompany(world, user)
  const membership = findMembership(world, user.id, user.currentCompanyId)
  if (!company || !membership) return { user: userRecord(user), company: null }
  return {
    user: userRecord(user),
    company: {
      ...companyRecord(company),
      is_master: membership.role === 'master' ? 1 : 0,
      is_manager: membership.role === 'manager' ? 1 : 0,
      is_perfect: company.isIncomplete ? 1 : 0,
    },
    depart: { depart_name: membership.department },
    job: membership.job ? [{ job_name: membership.job, main_job: 1 }] : [],
  }
}

function readProfile(call: Call): Profile {
  const username = text(call, 'username').trim()
  if (!username) throw new Refusal('姓名不能为空')
  if (!Array.isArray(call.fields.site_data)) throw new Refusal('所在地区不正确')
  return {
    username,
    avatar: text(call, 'avatar'),
    birthday: text(call, 'birthday'),
    gender: oneOf(call, 'gender', [0, 1, 2]),
    site_data: call.fields.site_data as Profile['site_data'],
  }
}

export const userArea: Area = {
  'GET /api/user/info': (call) => ({ data: userInfo(call.world, signedInUser(call)) }),

  'POST /api/user/update'(call) {
    const user = signedInUser(call)
    Object.assign(user, readProfile({ ...call, fields: { ...userRecord(user), ...call.fields } }))
    return { msg: '修改成功' }
  },

  'POST /api/user/client'(call) {
    signedInUser(call).pushClientId = text(call, 'client_id')
    return {}
  },

  'GET /api/index/system': ({ world }) => ({ data: world.systemTexts }),
}
