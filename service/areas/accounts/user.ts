import type { Profile, UserInfoAnswer } from '@/server/types'
import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import {
  companyRecord,
  currentCompany,
  departmentOf,
  findMembership,
  isManager,
  jobsOf,
} from '../companies/world.ts'
import { userRecord, type User } from './world.ts'

function userInfo(world: World, user: User): UserInfoAnswer {
  const company = currentCompany(world, user)
  const membership = findMembership(world, user.id, user.currentCompanyId)
  if (!company || !membership) return { user: userRecord(user) }
  return {
    user: userRecord(user),
    company: {
      ...companyRecord(company),
      is_master: membership.isMaster ? 1 : 0,
      is_manager: isManager(membership) ? 1 : 0,
      is_perfect: company.isIncomplete ? 1 : 0,
    },
    depart: { depart_name: departmentOf(world, membership)?.name ?? '' },
    job: jobsOf(membership),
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

export const userAnswers: Answers = {
  'GET /api/user/info': (call) => ({ data: userInfo(call.world, signedInUser(call)) }),

  'POST /api/user/update'(call) {
    const user = signedInUser(call)
    Object.assign(user, readProfile({ ...call, fields: { ...userRecord(user), ...call.fields } }))
    return { msg: '修改成功' }
  },

  'POST /api/user/client'(call) {
    signedInUser(call)
    text(call, 'client_id')
    return {}
  },
}
