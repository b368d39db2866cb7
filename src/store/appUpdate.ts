import { systemInfo } from '@/device'
import { isNewerVersion, parseJson } from '@/lib'
import { mineApi, RequestFailure, type AppVersionRecord, type VersionRecord } from '@/server'
import { APP_VERSION, openPaths, push, sendHttp, settings, settingsOf, storage, whenResting } from '@/shell'
import { popup } from './popup'

declare module '@/shell' {
  interface StorageTable {
    __package_info__: VersionRecord
  }
}

/** Gives the newest version if it is newer than this one, and offers it in the pop-up unless `noFresh` is set. */
export async function kwUpdate({ noFresh = false, noErrTip = false } = {}): Promise<
  VersionRecord | undefined
> {
  const platform = systemInfo.os === 'ios' ? 'ios' : 'android'
  const { data } = await mineApi.api_get_version({ platform }, { noErrTip })
  const newest = data[0]
  if (!newest || !isNewerVersion(newest.version, APP_VERSION.name)) return undefined
  storage.set('__package_info__', newest)
  // Unless the user has asked, the pop-up must not come between their letters or under their thumb.
  if (noErrTip) await whenResting()
  // Whoever has followed a link has no app to renew.
  const isVisitor = settingsOf(openPaths()[0] ?? '')?.openByLink
  if (!noFresh && !isVisitor)
    push('pages/custom/update/platform-upgrade-popup', { local_storage_key: '__package_info__' })
  return newest
}

/** Where to get the last published version. `url` is empty if that version is installed, or none is published. */
export async function appUpdateFn(): Promise<{ url: string }> {
  const { versionRecordsUrl } = settings()
  if (!versionRecordsUrl) return { url: '' }

  const { text = '', errMsg } = await sendHttp({ url: versionRecordsUrl, method: 'GET' })
  const records = parseJson(text)
  if (!Array.isArray(records)) {
    const failure = new RequestFailure({ errMsg }, true)
    void popup.openFailure({ title: '错误', content: failure.message })
    throw failure
  }

  const last = records.at(-1) as AppVersionRecord | undefined
  const isInstalled = last?.version === APP_VERSION.name && Number(last.versionCode) === APP_VERSION.code
  return { url: isInstalled ? '' : (last?.url ?? '') }
}
