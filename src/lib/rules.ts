import { plainNumber } from './texts.ts'

interface InputRule {
  regex: RegExp
  /** Follows the message of a failed check. */
  tip: string
  /** The characters that a number input drops when the check fails. */
  inputRule?: RegExp
}

const PHONE = '1[3-9]\\d{9}'
const LANDLINE = '(0\\d{2,3}-)?\\d{7,8}'

const MONTH_AND_DAY = '((0[1-9]|1[0-2])(0[1-9]|1\\d|2[0-8])|(0[13-9]|1[0-2])(29|30)|(0[13578]|1[02])31)'
const LEAP_YEAR = '(0[48]|[2468][048]|[13579][26])'
const LONG_BIRTHDAY = `((19|20)\\d{2}${MONTH_AND_DAY}|((19|20)${LEAP_YEAR}|2000)0229)`
const SHORT_BIRTHDAY = `(\\d{2}${MONTH_AND_DAY}|(${LEAP_YEAR}|00)0229)`

const whole = (pattern: string) => new RegExp(`^(${pattern})$`)

const RULES = new Map<string, InputRule>([
  ['phone', { regex: whole(PHONE), tip: '（例：135xxxxxxxx）' }],
  [
    'idCard',
    {
      regex: whole(`\\d{6}(${LONG_BIRTHDAY}\\d{3}|${SHORT_BIRTHDAY}\\d{2})[\\dXx]`),
      tip: '（18位身份证格式）',
    },
  ],
  ['Landline', { regex: whole(LANDLINE), tip: '（例：010-xxxxxxxx）' }],
  ['phoneOrLandline', { regex: whole(`${PHONE}|${LANDLINE}`), tip: '（例：010-xxxxxxxx 或 135xxxxxxxx）' }],
  [
    'email',
    { regex: /^[a-z\d]+([-_.][a-z\d]+)*@([a-z\d]+[-.])+[a-z\d]{2,5}$/i, tip: '(例：name@example.com)' },
  ],
  ['noNegative', { regex: /^\+?\d+(\.\d+)?$/, tip: '(不能填写小于0的数)', inputRule: /[-e]/g }],
])

/** The rule that a form field names. An unknown keyword has none: every value passes. */
export function regexRuleFn(keyword: string): InputRule | undefined {
  return RULES.get(keyword)
}

/** Drops blanks and the like that were pasted along with a number, if the number meets its rule without them. */
export function plainByRule(typed: string, keyword = ''): string {
  const plain = plainNumber(typed)
  return regexRuleFn(keyword)?.regex.test(plain) ? plain : typed
}

export function isMobileNumber(text: string): boolean {
  return whole(PHONE).test(text)
}
