// Keeps the message lists up to date. The socket brings the messages that are sent while it is open. Each time it opens, a
// batch is fetched with the messages sent before. Only both together miss nothing. Where a firewall lets no socket through,
// a batch is fetched every minute.
import { defineStore } from 'pinia'
import { readonly, ref, watch } from 'vue'
import { judgeSystemEnv } from '@/device'
import { isObject, MINUTE, parseJson, SECOND } from '@/lib'
import { fitAnswer, reportUnhandled, type SocketFrame, type SysMsgRecord } from '@/server'
import { appEnv, inBackground, openSocket, push, type Socket } from '@/shell'
import { useMineStore } from '../mine'
import { popup } from '../popup'
import { useSessionStore } from '../session'
import { isMsgMethod, isMsgRecord } from './lists'
import { useMessageStore } from './store'

const RETRY_DELAY = 20 * SECOND
const SIGN_OUT_DELAY = 5 * SECOND
const TOKEN_REFUSED = 4001

type Timer = ReturnType<typeof setTimeout> | undefined

export const useMessageFeed = defineStore('messageFeed', () => {
  const session = useSessionStore()
  const mine = useMineStore()
  const messages = useMessageStore()

  /** `socketHandle` has been called in this session. */
  const isInit = ref(false)
  /** The last batch that was asked for has come. */
  const isUpToDate = ref(false)
  let lastBatch: Promise<void> | undefined
  let socketTask: Socket | undefined
  let isListening = false
  let reconnectTimer: Timer, catchUpTimer: Timer

  /** Fetches the messages since the last batch. After a failure, the feed tries again by itself. */
  async function getNewUnreadFn(): Promise<void> {
    planCatchUp(undefined)
    try {
      lastBatch = messages.fetchBatch()
      await lastBatch
      isUpToDate.value = true
      if (!isListening) planCatchUp(MINUTE)
    } catch (error) {
      isUpToDate.value = false
      // The next batch may be planned already, since the lists have begun anew.
      if (!catchUpTimer) planCatchUp(RETRY_DELAY)
      throw error
    }
  }

  function catchUp(): void {
    planCatchUp(undefined)
    // Whoever comes back gets a batch at once.
    if (document.hidden) return
    // A batch does not tell which of the earlier messages have been read or handled at a PC, or by a colleague.
    inBackground(getNewUnreadFn)
      .then(() => {
        messages.checkCounts()
        return findFirstCompany()
      })
      .catch(reportUnhandled)
  }

  /** Somebody without a company may have been admitted to one. */
  async function findFirstCompany(): Promise<void> {
    if (mine.user_info.company.id) return
    try {
      await inBackground(() => mine.userInfoAjax({ loading: false }))
    } catch (error) {
      planCatchUp(RETRY_DELAY)
      throw error
    }
  }

  function planCatchUp(delay: number | undefined): void {
    clearTimeout(catchUpTimer)
    catchUpTimer = delay !== undefined && isInit.value ? setTimeout(catchUp, delay) : undefined
  }

  function closeSocket(): void {
    clearTimeout(reconnectTimer)
    socketTask?.close()
    socketTask = undefined
    isListening = false
  }

  /** Opens the socket, unless there is one. */
  function socketHandle(): void {
    const { token } = session
    if (!token) return
    isInit.value = true
    if (socketTask) return
    closeSocket()
    socketTask = openSocket(appEnv().APP_WSS, token, {
      onOpen() {
        isListening = true
        // After a sign-in, a batch with a year's messages may be under way. The next one only brings what came since.
        void Promise.allSettled([lastBatch]).then(() => planCatchUp(0))
      },
      onText: (text) => takeFrame(fitAnswer('SocketFrame', parseJson(text)), token),
      onLost() {
        closeSocket()
        reconnectTimer = setTimeout(socketHandle, RETRY_DELAY)
        if (!catchUpTimer) planCatchUp(MINUTE)
      },
    })
  }

  function takeFrame(parsed: unknown, socketToken: string): void {
    if (!isObject(parsed) || !isObject(parsed.data)) return
    const frame = parsed as SocketFrame
    if (frame.cmd === 'system.error') {
      if (frame.data.code === TOKEN_REFUSED)
        setTimeout(() => void session.takeRefusal(socketToken), SIGN_OUT_DELAY)
    } else if (parsed.cmd === 'system.event') {
      if (frame.method === 'system') takeSystemMessage(frame.data, socketToken).catch(reportUnhandled)
      else if (isMsgMethod(frame.method) && isMsgRecord(frame.data))
        messages.refreshMsgData(frame.method, frame.data)
    }
  }

  async function takeSystemMessage(data: Partial<SysMsgRecord>, socketToken: string): Promise<void> {
    if (data.type === 'be_offline') return goOffline(data, socketToken)
    messages.setSystemLength()
    if (data.company_id) await findFirstCompany()
  }

  async function goOffline({ title, content }: Partial<SysMsgRecord>, socketToken: string): Promise<void> {
    // The user may have signed in from another tab of this browser. Then this one goes on with the new token.
    if ((await session.takeRefusal(socketToken)) || judgeSystemEnv().isDingTalk) return
    const buttons = { confirmText: '修改密码', cancelText: '重新登录' }
    const button = await popup.ask({ title, content, ...buttons })
    if (button === 'confirm') push('pages/login/register', { type: 'editPassword' })
  }

  function reopenSocket(): void {
    if (!isInit.value) return
    closeSocket()
    socketHandle()
    // The socket that opens brings them earlier.
    planCatchUp(3 * SECOND)
  }

  function wakeUp(): void {
    // A phone ends the socket of an app in the background, and tells the app late or never.
    if (!document.hidden) reopenSocket()
  }

  function endWithSession(): void {
    isInit.value = false
    closeSocket()
    planCatchUp(undefined)
  }

  watch(() => session.restarts, endWithSession, { flush: 'sync' })
  // All that the socket of a replaced token may still bring is the news of the sign-in that has replaced it.
  watch(() => session.token, reopenSocket, { flush: 'sync' })
  // Lists that begin anew need a batch. If one is asked for elsewhere at once, the batch planned here is cancelled.
  watch(
    () => messages.edition,
    () => planCatchUp(0),
    { flush: 'sync' },
  )

  window.addEventListener('online', wakeUp)
  document.addEventListener('visibilitychange', wakeUp)

  return { isInit: readonly(isInit), isUpToDate: readonly(isUpToDate), socketHandle, getNewUnreadFn }
})
