import { parseJson } from '@/lib'
import { RequestFailure, type AppVersionRecord } from '@/server'
import { APP_VERSION, sendHttp, settings } from '@/shell'
import { popup } from './popup'

/** Where to get the last published version. The address is empty when that is this one, or none is published. */
export async function appUpdateFn(): Promise<{ url: string }> {
  const { versionRecordsUrl } = settings()
  if (!versionRecordsUrl) return { url: '' }

  const { text = '', errMsg } = await sendHttp({ url: versionRecordsUrl, method: 'GET' })
  const records = parseJson(text)
  if (!Array.isArray(records)) {
    const failure = new RequestFailure({ errMsg }, true)
    popup.openFailure({ title: '错误', content: failure.message, showCancel: false })
    throw failure
  }

  const last = records.at(-1) as AppVersionRecord | undefined
  const isInstalled = last?.version === APP_VERSION.name && Number(last.versionCode) === APP_VERSION.code
  return { url: isInstalled ? '' : (last?.url ?? '') }
}
