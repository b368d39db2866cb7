// The message lists belong to the user and the company that the user record names. They change in the same instant as that
// record, so no page can draw one company's messages under another company's name.
import { defineStore } from 'pinia'
import { computed, readonly, ref, shallowRef, watch } from 'vue'
import { MINUTE, SECOND } from '@/lib'
import { companyApi, messageRequests, reportUnhandled } from '@/server'
import type { MsgBatch, MsgMethod, MsgOwner, MsgPageQuery, MsgRecord } from '@/server'
import { inBackground } from '@/shell'
import { useMineStore } from '../mine'
import { useSessionStore } from '../session'
import { dropMessageCaches, getMainInfo, setMainInfo } from './cache'
import * as rules from './lists'

const SAVE_DELAY = SECOND
/** A message may have an earlier `send_time` than one that was sent before it, by up to this much. */
const LATE_STAMP = MINUTE
/** The server is known to serve pages of 10 and 20 in full. If it cut a page short, what is left out would count as dealt with. */
const TAB_PAGE_SIZE = 20
/** Above that, a badge shows no number. */
const MOST_COUNTED = 100

export const useMessageStore = defineStore('messages', () => {
  const session = useSessionStore()
  const mine = useMineStore()

  const lists = shallowRef(rules.emptyLists())
  /** Changes whenever the lists begin anew. Answers to earlier requests are then dropped. */
  const edition = ref(0)
  /** How many system messages are unread. They belong to the user, not to a company. */
  const systemMsg = shallowRef({ length: 0 })
  let owner: MsgOwner | undefined
  let saveTimer: ReturnType<typeof setTimeout> | undefined

  const msgData = computed(() => lists.value.msgData)
  const unreadMsgData = computed(() =>
    rules.byMethod((method) => msgData.value[method].filter((record) => rules.isUnread(method, record))),
  )
  const runEnds = computed(() => lists.value.runEnds)

  function save(): void {
    if (saveTimer && owner) setMainInfo(owner, lists.value)
    clearTimeout(saveTimer)
    saveTimer = undefined
  }

  function change(next: rules.MessageLists): void {
    if (!owner || next === lists.value) return
    lists.value = next
    saveTimer ??= setTimeout(save, SAVE_DELAY)
  }

  function readCache(): void {
    lists.value = owner ? getMainInfo(owner) : rules.emptyLists()
    edition.value++
  }

  function switchOwner(): void {
    save()
    const { user, company } = mine.user_info
    owner = session.token && mine.isUserLoaded ? { cid: company.id, uid: user.id } : undefined
    readCache()
  }

  function clearCache(): void {
    save()
    dropMessageCaches()
    readCache()
  }

  /** Adds one message. */
  function refreshMsgData(method: MsgMethod, record: MsgRecord): void {
    if (record.company_id && record.company_id !== owner?.cid) return
    change(rules.refreshMsgData(lists.value, method, record))
  }

  /** Fetches and merges all that has been sent since the last batch. */
  async function fetchBatch(): Promise<void> {
    if (!owner) return
    const asked = { edition: edition.value, systemMsg: systemMsg.value }
    const send_time = Math.max(lists.value.completeUpTo - LATE_STAMP, 0)
    const { data } = await messageRequests.fetchBatch({ ...owner, send_time })
    if (asked.edition !== edition.value) return

    const batch: MsgBatch = data ?? {}
    change(rules.setBatchMsg(lists.value, batch))
    // If a message has come meanwhile, or all have been read, the count here is newer.
    if (asked.systemMsg === systemMsg.value) systemMsg.value = { length: batch.unreadNum ?? 0 }
  }

  async function mergeAnswer(
    method: MsgMethod,
    ask: (owner: MsgOwner) => Promise<{ data: MsgRecord[] }>,
    continuesRun = false,
  ): Promise<MsgRecord[] | undefined> {
    const asked = edition.value
    const answer = owner && (await ask(owner))
    if (!answer || asked !== edition.value) return undefined
    const records = answer.data.filter(rules.isMsgRecord)
    if (records.length > 0) change(rules.refreshMsgDataLists(lists.value, method, records, continuesRun))
    return records
  }

  /** Fetches and merges a page of older messages. Gives nothing when the lists have begun anew meanwhile. */
  function fetchOlder(query: Omit<MsgPageQuery, keyof MsgOwner>, isUnfiltered: boolean) {
    const continuesRun = isUnfiltered && query.log_id === runEnds.value[query.method]?.log_id
    return mergeAnswer(query.method, (ids) => companyApi.api_msg_index({ ...ids, ...query }), continuesRun)
  }

  /** Finds out in the background which of a waiting tab's newest messages have been dealt with elsewhere, such as at a PC. */
  async function checkTab(method: MsgMethod, tab: rules.WaitingTab, most = TAB_PAGE_SIZE): Promise<void> {
    const held = msgData.value[method]
    const param = JSON.stringify({ tab_type: tab.tab_type, tab_value: tab.tab_value })
    const records: MsgRecord[] = []
    let isFull: boolean
    do {
      const query = { method, log_id: records.at(-1)?.log_id ?? '', page_size: TAB_PAGE_SIZE, param }
      const page = await mergeAnswer(method, (ids) =>
        inBackground(() => messageRequests.fetchTab({ ...ids, ...query })),
      )
      if (!page) return
      records.push(...page)
      isFull = page.length === TAB_PAGE_SIZE
      change(rules.closeMissing(lists.value, method, tab, held, { records, isFull }))
    } while (isFull && records.length < most)
  }

  /** For whoever shows how many messages wait, and not their tabs. */
  function checkCounts(): void {
    for (const method of ['backlog', 'project', 'notice', 'report'] as const) {
      if (unreadMsgData.value[method].length === 0) continue
      // To-dos that a deputy has decided, or the user at a PC, may stand below many open ones.
      const check =
        method === 'backlog' ? checkTab(method, rules.OPEN, MOST_COUNTED) : checkTab(method, rules.UNREAD)
      check.catch(reportUnhandled)
    }
  }

  function fetchReports(param: string) {
    return mergeAnswer('report', (ids) => companyApi.api_msg_report({ ...ids, param }))
  }

  /** The marks stay even if the server cannot be told. The request layer then shows the failure. */
  function mark(method: MsgMethod, isMeant: (held: MsgRecord) => boolean, marks: rules.Marks): void {
    change(rules.mark(lists.value, method, isMeant, marks))
    // The app may be ended in the next instant.
    save()
  }

  function setMsgReadData(method: MsgMethod, { log_id }: Pick<MsgRecord, 'log_id'>): void {
    void messageRequests.markRead({ log_id, method })
    mark(method, (held) => held.log_id === log_id, { is_read: 1, read_time: Date.now() })
  }

  function setStatusData(method: MsgMethod, { log_id, msg_id }: Pick<MsgRecord, 'log_id' | 'msg_id'>): void {
    void messageRequests.markHandled({ msg_id, method, status: 2 })
    mark(method, (held) => held.log_id === log_id, { status: 2 })
  }

  /** For messages that the server has marked as read and handled already. */
  function setCustomStatusData(method: MsgMethod, handled: readonly Pick<MsgRecord, 'msg_id'>[]): void {
    const ids = new Set(handled.map(({ msg_id }) => msg_id))
    mark(method, ({ msg_id }) => ids.has(msg_id), { is_read: 1, status: 2, read_time: Date.now() })
  }

  const clearSystemLength = () => void (systemMsg.value = { length: 0 })

  /** Marks all system messages as read. */
  async function clearSystemLengthFn(): Promise<void> {
    await messageRequests.readSystemMessages({ uid: mine.user_info.user.id })
    clearSystemLength()
  }

  watch(
    [
      () => session.restarts,
      () => Boolean(session.token),
      () => mine.user_info.user.id,
      () => mine.user_info.company.id,
    ],
    switchOwner,
    {
      flush: 'sync',
      immediate: true,
    },
  )
  watch(() => session.restarts, clearSystemLength, { flush: 'sync' })

  // A phone may end a hidden app without another event.
  document.addEventListener('visibilitychange', save)

  return {
    edition: readonly(edition),
    msgData,
    unreadMsgData,
    runEnds,
    systemMsg,
    refreshMsgData,
    fetchBatch,
    fetchOlder,
    checkTab,
    checkCounts,
    fetchReports,
    setMsgReadData,
    setStatusData,
    setCustomStatusData,
    clearCache,
    /** Counts one more unread system message. */
    setSystemLength: () => void (systemMsg.value = { length: systemMsg.value.length + 1 }),
    clearSystemLengthFn,
  }
})
