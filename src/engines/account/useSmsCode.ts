import { onScopeDispose, ref } from 'vue'
import { isMobileNumber, SECOND } from '@/lib'
import { useSubmit } from '@/saving'
import { authApi, isUnshownFailure, type RequestFailure } from '@/server'
import { push, replace, useOwnPage } from '@/shell'
import { isSure, tell } from '@/store'

export type CodeType = 'register' | 'forget' | 'bind' | 'editPassword' | 'editPhone'

interface SmsFlow {
  phoneNumber: string
  codeType: CodeType
  /** For a number without an account: the register page replaces this page instead of opening above it. */
  redirect: boolean
}

const NO_ACCOUNT = 2003
const FOR_UNUSED_NUMBERS: CodeType[] = ['register', 'editPhone']

function useCountDown() {
  /** The seconds left; nothing while it is not counting. */
  const count = ref<number>()
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    count.value = undefined
  }

  // Counted from the clock, because timers are held back in the background.
  function start(seconds: number) {
    const end = Date.now() + seconds * SECOND
    count.value = Math.max(seconds, 0)
    timer = setInterval(() => {
      count.value = Math.ceil((end - Date.now()) / SECOND)
      if (!(count.value > 0)) stop()
    }, SECOND)
  }

  onScopeDispose(stop)
  return { count, start }
}

async function explainFailure({ code, message }: RequestFailure, flow: SmsFlow): Promise<void> {
  const { phoneNumber: phone, codeType, redirect } = flow
  if (codeType !== 'forget' || code !== NO_ACCOUNT) tell(message, { title: '错误' })
  else if (await isSure('当前手机号码暂未注册，点击前往注册账号', { confirmText: '注册' }))
    (redirect ? replace : push)('pages/login/register', { type: 'register', phone, getCode: true })
}

/** Asks the server to send an SMS code, and counts down until another may be asked for. */
export function useSmsCode(flow: SmsFlow) {
  const { isOpen } = useOwnPage()
  const { count, start } = useCountDown()

  const { submit: clickTest } = useSubmit(async () => {
    const { phoneNumber: phone, codeType, redirect } = flow
    if (count.value !== undefined) return
    if (!isMobileNumber(phone)) return tell('请输入正确的手机号', { title: '错误', confirmText: '我知道了' })
    if (FOR_UNUSED_NUMBERS.includes(codeType)) await authApi.api_auth_check_reg({ phone })
    try {
      const { data } = await authApi.api_sms_code(
        { phone, type: codeType === 'forget' ? 1 : '' },
        { noErrTip: true },
      )
      if (isOpen()) start(data.expires)
    } catch (error) {
      if (!isUnshownFailure(error)) throw error
      if (isOpen()) await explainFailure(error, { phoneNumber: phone, codeType, redirect })
    }
  })

  return { count, clickTest }
}
