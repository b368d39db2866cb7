import { device, judgeSystemEnv } from '@/device'
import { accountRequests, commonApi, type CompanyRecord, type SignInRecord, type UserRecord } from '@/server'
import { relaunch, storage } from '@/shell'
import { useAppStore } from './app'
import { goOn, until } from './lastPages'
import { dropMessageCaches } from './messages/cache'
import { useMineStore } from './mine'
import { isSure } from './popup'
import { forgetCompanyChoices } from './project'
import { useSessionStore } from './session'

declare module '@/shell' {
  interface StorageTable {
    /** Who signed in last. The record outlives the session: the login page offers the phone number again. */
    user_info: Partial<UserRecord>
    companyInfo: Partial<CompanyRecord>
  }
}

async function registerForPush(): Promise<void> {
  const client_id = await device.getPushClientId().catch(() => undefined)
  if (!client_id) return
  try {
    await accountRequests.registerPushClient({ client_id })
  } catch {
    console.warn('cid更换失败')
    return
  }
  if (judgeSystemEnv().isiOS || (await device.areNotificationsEnabled())) return
  if (await isSure('是否打开App通知权限?', { confirmText: '开启' })) await device.openNotificationSettings()
}

/** Opens what this user has left unfinished, or the main page. Registers for push, unless the session is a restored one. */
export async function loginSucFn({ noLogin = false } = {}): Promise<void> {
  const session = useSessionStore()
  // Not every answer to a sign-in names the user.
  if (!session.userId)
    await useMineStore()
      .userInfoAjax({ noErrTip: true })
      .catch(() => undefined)
  // The server may have ended the session at once.
  if (!session.token) return
  if (!noLogin) void registerForPush()
  if (!(await goOn())) relaunch('pages/index')
}

/** Every way of signing in ends here. The last account leaves nothing behind for the new one. */
export function finishSignIn(record: SignInRecord, { opensMainPage = true } = {}): void {
  const session = useSessionStore()
  useMineStore().forgetUser()
  // Not before `forgetUser`, which writes the message lists to their cache once more.
  dropMessageCaches()
  useAppStore().editTabBarActiveIndex(0)
  const lastUser = storage.get('user_info')?.id
  storage.set('user_info', record.user_info ?? {})
  forgetCompanyChoices()
  storage.set('companyInfo', record.default_company ?? {})
  session.begin({ token: record.token, expires: record.expires }, record.user_info?.id)
  // Only the same user is offered the approvers picked before, and the page of a tapped notification.
  void until(() => session.userId !== '').then(() => {
    if (session.userId !== lastUser)
      storage.removeWhere((key) => key.endsWith('flowStorge') || key === 'pushLink')
  })
  if (session.token && opensMainPage) void loginSucFn()
}

/** Ends the session on the server and then here. If the server cannot be told, the user stays signed in. */
export async function logOut(): Promise<void> {
  const session = useSessionStore()
  try {
    await commonApi.api_logoutAccount()
  } catch (error) {
    // The server may have ended the session already, such as after a first try whose answer was lost.
    if (session.token) throw error
  }
  session.signOut()
}
