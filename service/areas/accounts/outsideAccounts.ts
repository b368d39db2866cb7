// There is no provider to ask here, so an account is who it says it is, and DingTalk's code is its user's id.
import { randomUUID } from 'node:crypto'
import type { BindingRow, UnboundAccount } from '@/server/types'
import { object, oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { readNewUser } from './account.ts'
import { phoneOf, signIn, spendSmsCode } from './signIn.ts'
import { findUserByPhone, type OutsideAccount, type User } from './world.ts'

const ACCOUNT_UNBOUND = 2002

function findAccount(world: World, type: string, openid: string): OutsideAccount | undefined {
  return world.outsideAccounts.find((held) => held.type === type && held.openid === openid)
}

function meetAccount(world: World, type: string, openid: string, nickname: unknown): OutsideAccount {
  if (!openid) throw new Refusal('第三方授权无效')
  const known = findAccount(world, type, openid)
  if (known) return known
  const account = { id: randomUUID(), type, openid, nickname: typeof nickname === 'string' ? nickname : '' }
  world.outsideAccounts.push(account)
  return account
}

function authorisedAccount(call: Call, type: string): OutsideAccount {
  const info = object(call, 'oauth_info')
  text(type === 'apple' ? info : call, type === 'apple' ? 'identityToken' : 'code')
  return meetAccount(call.world, type, text(info, 'openid'), info.fields.nickname ?? info.fields.nickName)
}

/** Only an account that has just been sent away with code 2002 can be bound to a number. */
function waitingAccount(call: Call): OutsideAccount {
  const account = findAccount(call.world, text(call, 'type'), text(call, 'openid'))
  if (!account || account.userId) throw new Refusal('第三方授权已失效，请重新登录')
  return account
}

function link(world: World, account: OutsideAccount, user: User): void {
  if (account.userId) throw new Refusal('该账号已绑定其他用户')
  if (world.outsideAccounts.some(({ type, userId }) => type === account.type && userId === user.id))
    throw new Refusal('该手机号已绑定其他同类账号')
  account.userId = user.id
}

function spendSign({ verifiedPhones }: World, phone: string, sign: string): void {
  if (verifiedPhones.get(sign) !== phone) throw new Refusal('手机号验证已失效')
  verifiedPhones.delete(sign)
}

export const outsideAccountAnswers: Answers = {
  'POST /api/auth/third_login'(call) {
    const type = oneOf(call, 'type', ['qq', 'wechat', 'apple', 'ding', 'h5_ding'])
    if (type.endsWith('ding') && !text(call, type === 'ding' ? 'code' : 'corpId'))
      throw new Refusal('钉钉授权无效')
    if (type === 'ding') return {}

    const account =
      type === 'h5_ding'
        ? meetAccount(call.world, 'ding', text(call, 'code'), '钉钉用户')
        : authorisedAccount(call, type)
    const user = call.world.users.find(({ id }) => id === account.userId)
    const three: UnboundAccount = { openid: account.openid, type: account.type }
    if (!user) throw new Refusal('请先绑定手机号', ACCOUNT_UNBOUND, three)
    return { msg: '登录成功', data: signIn(call.world, user) }
  },

  'POST /api/auth/bind_register'(call) {
    const { world } = call
    const account = waitingAccount(call)
    const described = readNewUser(call)
    if (call.fields.sign === undefined) spendSmsCode(world, described.phone, text(call, 'code'))
    else spendSign(world, described.phone, text(call, 'sign'))
    // A number that has a user keeps that user's name and password.
    const user = findUserByPhone(world, described.phone) ?? described
    link(world, account, user)
    if (user === described) world.users.push(user)
    return { msg: '绑定成功', data: signIn(world, user) }
  },

  'POST /api/auth/check_bind'(call) {
    const { world } = call
    const account = waitingAccount(call)
    const phone = phoneOf(call, 'new_phone')
    oneOf(call, 'phone', [phone])
    spendSmsCode(world, phone, text(call, 'code'))
    const user = findUserByPhone(world, phone)
    if (user) {
      link(world, account, user)
      return { data: signIn(world, user) }
    }
    const sign = randomUUID()
    world.verifiedPhones.set(sign, phone)
    return { data: { sign } }
  },

  'GET /api/user/account'(call) {
    const user = signedInUser(call)
    const own = call.world.outsideAccounts.filter(({ userId }) => userId === user.id)
    const data = ['wechat', 'qq', 'ding'].map((type): BindingRow => {
      const { id, nickname = '' } = own.find((account) => account.type === type) ?? {}
      return { id, type, nickname }
    })
    return { data }
  },

  'POST /api/user/binding'(call) {
    const user = signedInUser(call)
    link(call.world, authorisedAccount(call, oneOf(call, 'type', ['qq', 'wechat'])), user)
    return { msg: '绑定成功' }
  },

  'POST /api/user/unbind'(call) {
    const { world } = call
    const user = signedInUser(call)
    const id = text(call, 'id')
    if (!world.outsideAccounts.some((account) => account.id === id && account.userId === user.id))
      throw new Refusal('该绑定不存在')
    world.outsideAccounts = world.outsideAccounts.filter((account) => account.id !== id)
    return { msg: '解绑成功' }
  },
}
