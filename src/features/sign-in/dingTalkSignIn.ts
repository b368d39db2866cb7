// The steps from DingTalk's entry address to a session.
import { device } from '@/device'
import { isNewerVersion } from '@/lib'
import { dingTalkApi, isHandledFailure, type SignInRecord } from '@/server'
import { settings, storage, tryStorage } from '@/shell'
import type { DingTalkEntry } from './pageTypes'

declare module '@/shell' {
  interface StorageTable {
    /** The organisation of the last entry. The user is not asked to authorise it again. */
    DDCorpId: string
    /** From the entry address. The value-added services send it on. */
    appMethod: string
  }
}

const OLDEST_CLIENT = '6.0.5'
const UNFILLED_CORP_ID = '$CORPID$'

/** An error whose message is shown to the user. */
export class EntryFailure extends Error {}

/** DingTalk may not fill in its placeholder. Then an entry document outside the app hands the id over. */
function takeCorpId({ corpId }: DingTalkEntry): string {
  if (corpId && corpId !== UNFILLED_CORP_ID) return corpId
  const handedOver = tryStorage(() => sessionStorage.getItem('temporaryCorpId'))
  tryStorage(() => sessionStorage.removeItem('temporaryCorpId'))
  return handedOver ?? ''
}

/** Rejects with an `EntryFailure`, with a failure that the request layer has handled, or when `signal` aborts. */
export async function dingTalkSignIn(entry: DingTalkEntry, signal: AbortSignal): Promise<SignInRecord> {
  const bridge = device.dingTalkBridge

  async function step<Answer>(asked: Promise<Answer>, failureText: string): Promise<Answer> {
    const answer = await asked.catch((error: unknown) => {
      throw isHandledFailure(error) ? error : new EntryFailure(failureText)
    })
    signal.throwIfAborted()
    return answer
  }

  async function authorise(): Promise<void> {
    const version = await step(bridge.getClientVersion(), '钉钉授权失败,请重新尝试')
    // The desktop client tells no version.
    if (version && isNewerVersion(OLDEST_CLIENT, version))
      throw new EntryFailure('你的钉钉版本低于6.0.5版本，无法登录，请尽快升级到最新版本')
    const { status, result } = await step(
      bridge.openAuthPanel(settings().dingTalkClientId ?? ''),
      '钉钉授权失败,请重新尝试',
    )
    if (status !== 'ok') throw new EntryFailure('进入应用失败,请联系客服处理')
    await step(
      dingTalkApi.api_get_userinfo({ type: 'ding', code: result?.authCode ?? '' }),
      '登录失败，请稍后重试',
    )
  }

  const [lastCorpId, corpId] = [storage.get('DDCorpId'), takeCorpId(entry)]
  storage.set('appMethod', entry.appMethod ?? '')
  // If this fails, the calls that follow fail as well, and tell the user.
  bridge.authenticationApi(corpId).catch(() => undefined)
  if (!corpId) throw new EntryFailure('登录失败，请重新进入应用')
  if (corpId !== lastCorpId) await authorise()
  // Not earlier, since a user who leaves while the panel is open has to be asked again.
  storage.set('DDCorpId', corpId)

  const code = await step(bridge.getLoginCode(corpId), '登录失败，请重新进入应用')
  const { data } = await step(
    dingTalkApi.api_get_userinfo({ type: 'h5_ding', code, corpId }),
    '登录失败,请重新进入应用',
  )
  return data
}
