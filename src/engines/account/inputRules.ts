import { tell } from '@/store'

export function passwordFault(password: string): string | undefined {
  if (password.length < 8) return '密码长度不可少于8位'
  const isMixed = [/\d/, /[a-z]/, /[A-Z]/].every((kind) => kind.test(password))
  return isMixed && password.length <= 16 ? undefined : '密码应该包含大小写字母和数字'
}

/** Tells Safari the same rule. Otherwise, it suggests passwords of 20 characters. */
export const SUGGESTION_RULES =
  'minlength: 8; maxlength: 16; required: lower; required: upper; required: digit;'

function passesOrWarns(fault: string | undefined): boolean {
  if (fault) tell(fault, { title: '警告' })
  return !fault
}

/** Whether the password keeps the rule. If not, the user is told. */
export function passwordAuthentication(password: string): boolean {
  return passesOrWarns(passwordFault(password))
}

/** Whether the SMS code keeps the rule. If not, the user is told. */
export function verificationCodeAuthentication(code: string): boolean {
  return passesOrWarns(code.length < 4 ? '验证码长度不可少于4位' : undefined)
}

/** The `tipErr` of a new password and its confirmation. */
export function mismatchLabel(password: string, confirmation: string): string {
  return password && confirmation && password !== confirmation ? '（两次密码不一致）' : ''
}
