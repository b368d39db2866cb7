import { device, judgeSystemEnv } from '@/device'
import { accountRequests, commonApi, requestFn } from '@/server'
import type { CompanyRecord, SignInRecord, UserInfoAnswer, UserRecord } from '@/server'
import { relaunch, storage } from '@/shell'
import { useAppStore } from './app'
import { goOn } from './lastPages'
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
  if (!useSessionStore().token) return
  if (!noLogin) void registerForPush()
  if (!(await goOn())) relaunch('pages/index')
}

/** Not every answer to a sign-in says who has signed in. */
async function userOf({ token, user_info }: SignInRecord): Promise<Partial<UserRecord>> {
  if (user_info?.id) return user_info
  // A lost question is sent again by itself, like a write: the code of the sign-in has been used up.
  const question = { url: '/api/user/info', token, showLoading: true, isWrite: true }
  return (await requestFn<UserInfoAnswer>(question)).data.user
}

/** Every way of signing in ends here. The last account leaves nothing behind for the new one. */
export async function finishSignIn(record: SignInRecord, { opensMainPage = true } = {}): Promise<void> {
  const user = await userOf(record)
  useMineStore().forgetUser()
  // Not before `forgetUser`, which writes the message lists to their cache once more.
  dropMessageCaches()
  useAppStore().editTabBarActiveIndex(0)
  // Only the same user is offered the approvers picked before, and the page of a tapped notification.
  if (storage.get('user_info')?.id !== user.id)
    storage.removeWhere((key) => key.endsWith('flowStorge') || key === 'pushLink')
  storage.set('user_info', user)
  forgetCompanyChoices()
  storage.set('companyInfo', record.default_company ?? {})
  useSessionStore().begin({ token: record.token, expires: record.expires }, user.id)
  if (opensMainPage) void loginSucFn()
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
