import { randomBytes, randomInt } from 'node:crypto'
import type { SignInRecord, TokenRecord } from '@/server/types'
import { isMobileNumber } from '../../../src/lib/rules.ts'
import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'
import { signOutElsewhere } from '../../post.ts'
import type { World } from '../../world.ts'
import { companyRecord, currentCompany } from '../companies/world.ts'
import { findUserByPhone, userRecord, type User } from './world.ts'

const CODE_LIFE_SECONDS = 60
const NO_ACCOUNT = 2003

export function issueToken(world: World, userId: string): TokenRecord {
  // Hexadecimal, because the token also serves as the socket's sub-protocol, which allows no "=", "/" or ",".
  const token = randomBytes(24).toString('hex')
  world.sessions.set(token, { userId, endsAt: world.now() + world.tokenLife })
  return { token, expires: world.tokenLife }
}

export function signIn(world: World, user: User): SignInRecord {
  const company = currentCompany(world, user)
  signOutElsewhere(world, user.id)
  return {
    ...issueToken(world, user.id),
    user_info: userRecord(user),
    default_company: company && { ...companyRecord(company), is_default: true },
  }
}

export function phoneOf(call: Call, name = 'phone'): string {
  const phone = text(call, name)
  if (!isMobileNumber(phone)) throw new Refusal('手机号码格式不正确')
  return phone
}

/** A code works once, and only for the number that it was sent to. */
export function spendSmsCode(world: World, phone: string, code: string): void {
  const sent = world.smsCodes.get(phone)
  if (sent?.code !== code || sent.endsAt <= world.now()) throw new Refusal('验证码错误或已过期')
  world.smsCodes.delete(phone)
}

export const signInAnswers: Answers = {
  'POST /api/auth/login'(call) {
    const [phone, code, password] = [phoneOf(call), text(call, 'code'), text(call, 'password')]
    const isByCode = oneOf(call, 'type', [1, 2]) === 1
    const user = findUserByPhone(call.world, phone)
    if (isByCode) spendSmsCode(call.world, phone, code)
    else if (!user?.password || user.password !== password) throw new Refusal('手机号或密码错误')
    if (!user) throw new Refusal('该手机号尚未注册', NO_ACCOUNT)
    return { msg: '登录成功', data: signIn(call.world, user) }
  },

  'GET /api/sms/code'(call) {
    const phone = phoneOf(call)
    const needsAccount = oneOf(call, 'type', ['1', '']) === '1'
    if (needsAccount && !findUserByPhone(call.world, phone)) throw new Refusal('该手机号尚未注册', NO_ACCOUNT)
    const code = String(randomInt(100_000, 1_000_000))
    call.world.smsCodes.set(phone, { code, endsAt: call.world.now() + CODE_LIFE_SECONDS * 1000 })
    call.world.sendSms(phone, code)
    return { msg: '发送成功', data: { expires: CODE_LIFE_SECONDS } }
  },

  'POST /api/auth/check_reg'(call) {
    if (findUserByPhone(call.world, phoneOf(call))) throw new Refusal('该手机号已注册')
    return {}
  },

  'POST /api/token/update'(call) {
    const user = signedInUser(call)
    oneOf(call, 'token', [call.token])
    call.world.sessions.delete(call.token)
    const data = issueToken(call.world, user.id)
    for (const socket of call.world.sockets) if (socket.token === call.token) socket.token = data.token
    return { data }
  },

  'POST /api/token/logout'(call) {
    signedInUser(call)
    call.world.sessions.delete(call.token)
    return { msg: '退出成功' }
  },
}
