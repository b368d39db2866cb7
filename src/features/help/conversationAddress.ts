import { settings, storage } from '@/shell'

/** DingTalk's page for a conversation with the service, for the organisation that the app was entered from. */
export function conversationAddress(): string {
  const { url = '', goodsCode = '', token = '' } = settings().serviceConversation ?? {}
  const corpId = storage.get('DDCorpId') ?? ''
  const query = { ddtab: 'true', wh_biz: 'tm', showmenu: 'false', goodsCode, corpId, token }
  return `${url}?${new URLSearchParams(query).toString()}`
}
