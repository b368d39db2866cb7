import { randomUUID } from 'node:crypto'
import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import type { World } from '../../world.ts'
import { phoneOf, signIn, spendSmsCode } from './signIn.ts'
import { findUserByPhone, newUser, type User } from './world.ts'

function newPassword(call: Call): string {
  const password = text(call, 'password')
  if (!/^(?=.*\d)(?=.*[a-z])(?=.*[A-Z]).{8,16}$/.test(password)) throw new Refusal('密码不符合要求')
  if (password !== text(call, 'password_confirmation')) throw new Refusal('两次密码不一致')
  return password
}

/** The user that a registration form describes, not yet in the world. */
export function readNewUser(call: Call): User {
  const username = text(call, 'username').trim()
  if (!username) throw new Refusal('姓名不能为空')
  text(call, 'invite_code')
  return newUser({ id: randomUUID(), phone: phoneOf(call), username, password: newPassword(call) })
}

function refuseIfTaken(world: World, phone: string): void {
  if (findUserByPhone(world, phone)) throw new Refusal('该手机号已注册')
}

function endSessions(world: World, user: User, keptToken?: string): void {
  for (const [token, { userId }] of world.sessions) {
    if (userId === user.id && token !== keptToken) world.sessions.delete(token)
  }
}

export const accountAnswers: Answers = {
  'POST /api/auth/register'(call) {
    const user = readNewUser(call)
    refuseIfTaken(call.world, user.phone)
    spendSmsCode(call.world, user.phone, text(call, 'code'))
    call.world.users.push(user)
    return { msg: '注册成功', data: signIn(call.world, user) }
  },

  'POST /api/auth/reset_pass'(call) {
    const user = findUserByPhone(call.world, phoneOf(call))
    const password = newPassword(call)
    if (!user) throw new Refusal('该手机号尚未注册')
    spendSmsCode(call.world, user.phone, text(call, 'code'))
    user.password = password
    endSessions(call.world, user)
    return { msg: '密码已重置' }
  },

  'POST /api/user/password'(call) {
    const user = signedInUser(call)
    oneOf(call, 'type', [user.password ? 2 : 1])
    if (text(call, 'old_password') !== user.password) throw new Refusal('旧密码错误')
    user.password = newPassword(call)
    endSessions(call.world, user, call.token)
    return { msg: '修改成功' }
  },

  'POST /api/user/phone'(call) {
    const user = signedInUser(call)
    const phone = phoneOf(call, 'new_phone')
    refuseIfTaken(call.world, phone)
    spendSmsCode(call.world, phone, text(call, 'code'))
    user.phone = phone
    return { msg: '修改成功' }
  },

  'POST /api/cancell/cancellation'(call) {
    const { world } = call
    const user = signedInUser(call)
    const isOthers = ({ userId }: { userId?: string }) => userId !== user.id
    if (!world.memberships.every(isOthers)) throw new Refusal('请先退出所有企业')
    world.users = world.users.filter((other) => other !== user)
    world.outsideAccounts = world.outsideAccounts.filter(isOthers)
    world.joinRequests = world.joinRequests.filter(isOthers)
    endSessions(world, user)
    return { msg: '注销成功' }
  },
}
