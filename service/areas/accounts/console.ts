import { oneOf, Refusal, signedInUser, text, type Answers, type Call } from '../../call.ts'

function openCode(call: Call) {
  const shown = call.world.consoleCodes.get(text(call, 'code'))
  if (!shown || shown.isUsed) throw new Refusal('二维码无效')
  if (shown.endsAt <= call.world.now()) throw new Refusal('二维码已过期，请在电脑端刷新')
  return shown
}

export const consoleAnswers: Answers = {
  'POST /api/scan/verify'(call) {
    signedInUser(call)
    openCode(call)
    return { msg: '扫码成功' }
  },

  'POST /api/scan/login'(call) {
    const user = signedInUser(call)
    oneOf(call, 'uid', [user.id])
    oneOf(call, 'cid', [user.currentCompanyId])
    openCode(call).isUsed = true
    return { msg: '登录成功' }
  },
}
